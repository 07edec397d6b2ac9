/*
 * Serves the searches for titles, typed words, readers and pavilion activities. Each filters a
 * list of the records by the request's fields, where an empty field sets no condition, except that
 * an empty keyword suggests nothing.
 */
import { followStatus } from './follows'
import { get, paged } from './framework/routes'
import { matchesTitle } from './records/titles'
import { findTitles } from './titles'

/** Titles with what stands where the request asks: type 6 wants copies for sale, all others those to borrow. */
get('/client/bookCategoryQuery/query', ({ db, fields }) => {
  const { searchName, isbnCode, type, stock } = fields
  // Hyphens are dropped from the request alone and the result is compared with the title's code as
  // stored.
  const isbn = isbnCode.replaceAll('-', '')
  const found = findTitles(db, fields)
    .filter((title) => !isbn || title.isbnCode === isbn)
    .map((title) => ({ title, rank: matchesTitle(title, searchName) }))
    .filter(({ title, rank }) => rank && (type === '6' ? title.saleStock : stock !== '1' || title.stock))
    .sort((one, other) => other.rank - one.rank || other.title.aiRating - one.title.aiRating)
  return paged(
    found.map(({ title }) => title),
    fields,
  )
})

/** Words that go on from what has been typed: titles, series and authors. */
get('/client/keywordQuery/queryKeywordLike', ({ db, fields }) => {
  const typed = fields.keyword.trim().toLowerCase()
  // Without this stop every word would match, since indexOf('') is 0.
  if (!typed) return []
  const words = db.titles.flatMap(({ categoryName, seriesName, author }) => [
    categoryName,
    seriesName,
    author,
  ])
  // An earlier match ranks higher, and of equal places the shorter word wins; typing 楼 finds 红楼梦
  // at place 1.
  const place = (word: string) => word.toLowerCase().indexOf(typed)
  return [...new Set(words)]
    .filter((word) => place(word) >= 0)
    .sort((one, other) => place(one) - place(other) || one.length - other.length)
    .slice(0, 10)
    .map((keyword, index) => ({ id: index + 1, keyword }))
})

// Users who keep a pavilion are left out. An empty nickname matches all the others, and the
// visitor may be absent.
get('/client/userHome/userQuery', ({ db, visitor, fields }) =>
  paged(
    db.users
      .filter(({ userName, keeps }) => !keeps.length && userName.includes(fields.nickname))
      .map(({ userId, userName, userImage }) => ({
        userId,
        nickName: userName,
        userImage,
        followStatus: followStatus(db, visitor?.userId, userId),
      })),
    fields,
  ),
)

get('/client/activityWarehouse/query', ({ db, fields }) => {
  const { activityName, warehouseCode, status, statusArr } = fields
  // `statusArr` goes before `status`: "2,3" becomes two wanted states, and an empty text becomes
  // an empty list, which admits any state but 1.
  const asked = (statusArr || status).split(',').filter(Boolean)
  return paged(
    db.activities.filter(
      (activity) =>
        activity.status !== 1 &&
        activity.activityName.includes(activityName) &&
        (!warehouseCode || activity.warehouseCode === warehouseCode) &&
        (!asked.length || asked.includes(String(activity.status))),
    ),
    fields,
  )
})
