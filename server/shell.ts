import type { GroupActivity } from '@/shell/cards/groupActivity'
import { newId } from './framework/ids'
import { records } from './framework/records'
import { get, paged } from './framework/routes'
import { daysFromNow, timeOf } from './framework/time'
import { withStock } from './records/copies'
import { inRegion } from './records/regions'
import { titleNamed } from './records/titles'

declare module './framework/records' {
  interface Db {
    bookShares: BookShare[]
    groupActivities: GroupActivity[]
  }
}

export interface BookShare {
  id: string
  ownerId: string
  /** 9 offered for loan, after its books have been checked */
  status: number
  /** The sharer has been told that the check is done. */
  told: boolean
}

records('bookShares', (_db, random) =>
  ['U1002', 'U1004', 'U1004'].map((ownerId) => ({
    id: newId('GX', random),
    ownerId,
    status: 9,
    told: false,
  })),
)

records('groupActivities', (db, random) =>
  [
    { groupName: '四大名著共读', names: ['红楼梦', '三国演义', '水浒传', '西游记'], days: 2.3 },
    { groupName: '鲁迅散文双册', names: ['朝花夕拾', '野草'], days: 0.9 },
    { groupName: '大观园里看戏', names: ['红楼梦', '西厢记', '牡丹亭'], days: 5.1 },
  ].map(({ groupName, names, days }) => {
    const titles = names.map((name) => titleNamed(db, name))
    const total = Math.round(titles.reduce((sum, { fixedPrice }) => sum + fixedPrice * 100, 0)) / 100
    return {
      id: newId('TG', random),
      groupName,
      categoryNames: names.map((name) => `《${name}》`).join(''),
      categoryImages: titles.map(({ smallImgId }) => smallImgId).join(','),
      minGroupPrice: Math.round(total * 45) / 100,
      totalFixedPrice: total,
      groupStartTime: daysFromNow(-3),
      groupEndTime: daysFromNow(days),
    }
  }),
)

/** Each finished check is told once. */
get('/client/bookShare/queryShareVerifySuccessRemind', ({ db, user }) => {
  const checked = db.bookShares.filter(
    ({ ownerId, status, told }) => ownerId === user.userId && status === 9 && !told,
  )
  for (const share of checked) share.told = true
  return checked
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
  return paged(titles, fields)
})

get('/client/groupActivity/query', ({ db, fields }) => {
  const running = ({ groupStartTime, groupEndTime }: GroupActivity) =>
    timeOf(groupStartTime) < Date.now() && timeOf(groupEndTime) > Date.now()
  return paged(
    db.groupActivities.filter((offer) => fields.queryType !== '1' || running(offer)),
    fields,
  )
})
