import type { GroupActivity } from '@/shell/cards/groupActivity'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { daysFromNow, timeOf } from '../framework/time'
import { titleNamed } from '../records/titles'

declare module '../framework/records' {
  interface Db {
    /** A buyer pays `maxGroupPrice`; `realGroupPrice` is what the group has reached. */
    groupActivities: (GroupActivity & { maxGroupPrice: number; realGroupPrice: number })[]
  }
}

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
      maxGroupPrice: Math.round(total * 65) / 100,
      realGroupPrice: Math.round(total * 55) / 100,
      totalFixedPrice: total,
      groupStartTime: daysFromNow(-3),
      groupEndTime: daysFromNow(days),
    }
  }),
)

get('/client/groupActivity/query', ({ db, fields }) => {
  const running = ({ groupStartTime, groupEndTime }: GroupActivity) =>
    timeOf(groupStartTime) < Date.now() && timeOf(groupEndTime) > Date.now()
  return paged(
    db.groupActivities.filter((offer) => fields.queryType !== '1' || running(offer)),
    fields,
  )
})

/** Running group buys with the title among their books. */
get('/client/groupActivity/queryGroupActivityByCategory', ({ db, fields }) => {
  const title = db.titles.find(({ newBookId }) => newBookId && newBookId === fields.newBookId)
  const offers = db.groupActivities.filter(
    ({ categoryNames }) => title && categoryNames.includes(`《${title.categoryName}》`),
  )
  return paged(offers, fields)
})

get(
  '/client/groupActivity/detail',
  ({ db, fields }) => db.groupActivities.find(({ id }) => id === fields.id) ?? refuse('团购不存在'),
)
