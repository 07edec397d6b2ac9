import { borrowableCopies } from '@/foundation/records/bookCategory'
import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import { ratingOf } from '../knowledge/bookReviews'
import { withStock } from '../records/copies'
import { inRegion } from '../records/regions'
import { matchesTitle, titleOf } from '../records/titles'
import { offers } from '../study/studies'

/** The titles of the asked classes with their stock in the asked pavilion or region. */
function findTitles(db: Db, fields: Record<string, string>) {
  const classes = ['classification1', 'classification2', 'classification3'] as const
  const inStudies = new Map<string | null, number>()
  for (const { bookCategoryId, salePrice } of offers(db))
    inStudies.set(bookCategoryId, Math.min(salePrice, inStudies.get(bookCategoryId) ?? salePrice))
  return db.titles
    .filter(
      (title) =>
        title.id !== fields.removeId &&
        classes.every((name) => !fields[name] || title[name] === fields[name]),
    )
    .map((title) => ({ ...withStock(db, title, fields), studyMinSalePrice: inStudies.get(title.id) }))
}

get('/client/bookCategoryQuery/bookCategoryDetail', ({ db, fields }) => {
  const title = titleOf(db, fields.categoryId)
  return title && { ...withStock(db, title, fields), rating: ratingOf(db, title.id) }
})

/** Titles that can be had where the request asks. */
function inStock(db: Db, fields: Record<string, string>) {
  const wantsToBuy = fields.type === '6' || fields.isBorrow === '3'
  const onlyInStock = fields.stock === '1' || fields.stockType === '1'
  return findTitles(db, fields).filter((title) =>
    wantsToBuy ? title.saleStock > 0 : !onlyInStock || borrowableCopies(title) > 0,
  )
}

for (const name of ['queryByPavilion', 'queryByClass', 'recommend'])
  get(`/client/bookCategoryQuery/${name}`, ({ db, fields }) =>
    paged(
      inStock(db, fields).sort((one, other) => other.aiRating - one.aiRating),
      fields,
    ),
  )

get('/client/bookCategoryQuery/preferential', ({ db, fields }) =>
  paged(
    inStock(db, fields).filter(({ discount }) => discount),
    fields,
  ),
)

get('/client/bookCategoryQuery/bestSelling', ({ db, fields }) => {
  const loans = new Map<string, number>()
  for (const { categoryId, loanTimes } of db.copies)
    loans.set(categoryId, (loans.get(categoryId) ?? 0) + loanTimes)
  return paged(
    inStock(db, fields).sort((one, other) => loans.get(other.id)! - loans.get(one.id)!),
    fields,
  )
})

get('/client/bookCategoryQuery/indexRecommend', ({ db, fields }) =>
  db.titles
    .toSorted((one, other) => other.aiRating - one.aiRating)
    .slice(0, 10)
    .map((title) => withStock(db, title, fields)),
)

/** Titles by the copy that was shared last. */
get('/client/bookCategoryQuery/newShare', ({ db, fields }) => {
  const newest = new Map<string, string>()
  for (const { categoryId, shareTime, openCityId } of db.copies) {
    if (inRegion(openCityId, fields.regionId) && shareTime > (newest.get(categoryId) ?? ''))
      newest.set(categoryId, shareTime)
  }
  const titles = db.titles
    .filter(({ id }) => newest.has(id))
    .sort((one, other) => newest.get(other.id)!.localeCompare(newest.get(one.id)!))
  return paged(
    titles.map((title) => withStock(db, title, fields)),
    fields,
  )
})

/** The titles of a series, or with an ISBN. */
get('/client/bookCategoryQuery/queryByBookCategoryVO', ({ db, fields: { seriesName, isbnCode } }) => {
  const digits = isbnCode.replaceAll('-', '')
  return db.titles.filter((title) =>
    digits ? title.isbnCode === digits : seriesName && title.seriesName === seriesName,
  )
})

/** Titles with what stands where the request asks. */
get('/client/bookCategoryQuery/query', ({ db, fields }) => {
  const { searchName, isbnCode } = fields
  const isbn = isbnCode.replaceAll('-', '')
  const wantsToBuy = fields.type === '6'
  const onlyInStock = fields.stock === '1'
  const found = findTitles(db, fields)
    .filter((title) => !isbn || title.isbnCode === isbn)
    .filter((title) => !fields.categoryNameEquals || title.categoryName === fields.categoryNameEquals)
    .filter((title) => title.categoryName.includes(fields.categoryName))
    .map((title) => ({ title, rank: matchesTitle(title, searchName) }))
    .filter(({ title, rank }) => rank && (wantsToBuy ? title.saleStock : !onlyInStock || title.stock))
    .sort((one, other) => other.rank - one.rank || other.title.aiRating - one.title.aiRating)
  return paged(
    found.map(({ title }) => title),
    fields,
  )
})
