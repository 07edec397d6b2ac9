/*
 * Keeps the group buys and answers for their lists, details, price steps, books and buyers. A
 * group's buyer count and status are not stored: `groupRow` works them out on each request from
 * the orders, the end time and the clock. Moving `groupEndTime` is therefore enough to close a
 * group, which is what `closeGroup` does. Routes for a single group go through `groupOf`, which
 * refuses an unknown id.
 */
import { groupStatus } from '@/campaigns/groupBuys/groupProgress'
import { isNewIn } from '@/orders/shared/newStatus'
import type { GroupActivity } from '@/shell/cards/groupActivity'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { daysFromNow, timeOf, timeText } from '../framework/time'
import { titleNamed } from '../records/titles'
import { faceOf } from '../records/users'

declare module '../framework/records' {
  interface Db {
    groupActivities: Group[]
  }
}

interface Group extends GroupActivity {
  /** A buyer pays `maxGroupPrice`; `realGroupPrice` is what the group has reached. */
  maxGroupPrice: number
  realGroupPrice: number
  /** Buyers whose orders are not among the records. */
  others: number
  cancelled?: boolean
}

/** Those who must join for the highest, the middle and the lowest price. */
const tierCounts = [5, 10, 20] as const

// Offsets are in days from now: by default a group began 3 days ago, `start: 2` puts it ahead, and
// `days: -1` means that it is already over.
records('groupActivities', (db, random) =>
  [
    { groupName: '四大名著共读', names: ['红楼梦', '三国演义', '水浒传', '西游记'], days: 2.3 },
    { groupName: '鲁迅散文双册', names: ['朝花夕拾', '野草'], days: 0.9 },
    { groupName: '大观园里看戏', names: ['红楼梦', '西厢记', '牡丹亭'], days: 5.1 },
    { groupName: '神魔与梦境', names: ['西游记', '牡丹亭'], start: 2, days: 9, others: 0 },
    { groupName: '元明戏曲两种', names: ['西厢记', '牡丹亭'], days: -1, others: 3 },
    { groupName: '英雄传奇', names: ['三国演义', '水浒传'], days: -1, others: 6, cancelled: true },
  ].map(({ groupName, names, start = -3, days, others = 10, cancelled }) => {
    const titles = names.map((name) => titleNamed(db, name))
    // Summed in cents and rounded, so that fractions of floating point don't show: 19.9 and 30.1
    // give 50. The prices below are then 22.5, 32.5 and 27.5.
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
      groupStartTime: daysFromNow(start),
      groupEndTime: daysFromNow(days),
      others,
      cancelled,
    }
  }),
)

const groupOf = (db: Db, groupId: string) =>
  db.groupActivities.find(({ id }) => id === groupId) ?? refuse('团购不存在')

const isAhead = ({ groupStartTime }: Group) => timeOf(groupStartTime) > Date.now()
/**
 * An end equal to now already counts as over, while a start equal to now counts as running, so a
 * group is in just one of the three states.
 */
const isOver = ({ groupEndTime }: Group) => timeOf(groupEndTime) <= Date.now()
const isRunning = (group: Group) => !isAhead(group) && !isOver(group)

/** The user ids of all who have paid, the latest first. */
function buyersOf(db: Db, group: Group) {
  const paid = db.orderNews.filter(
    (order) => order.groupId === group.id && !isNewIn(order, 'unpaid', 'cancelled'),
  )
  // The first user is skipped, and fewer come back when there are not enough users on record.
  const others = db.users.slice(1, 1 + group.others)
  // `filter` made a new array, so reversing it leaves the order of `db.orderNews` alone.
  return [...paid.reverse(), ...others].map(({ userId }) => userId)
}

/**
 * Cancellation outranks the clock, and a group still ahead counts as open. Once over, 5 buyers are
 * enough to succeed; 4 make it fail.
 */
function statusOf(group: Group, buyers: number) {
  if (group.cancelled) return groupStatus.cancelled
  if (!isOver(group)) return groupStatus.open
  return buyers >= tierCounts[0] ? groupStatus.succeeded : groupStatus.failed
}

function groupRow(db: Db, group: Group) {
  // Takes out the two fields that serve only the calculation, so they don't reach the app.
  const { others: _others, cancelled: _cancelled, ...row } = group
  const realGroupCount = buyersOf(db, group).length
  return { ...row, realGroupCount, status: statusOf(group, realGroupCount) }
}

/** Ends a group now instead of in a few days, so that a buyer sees it formed. */
export function closeGroup(db: Db, groupId: string) {
  const group = groupOf(db, groupId)
  // A group that is over keeps its original end time.
  if (!isOver(group)) group.groupEndTime = timeText()
  return group
}

get('/client/groupActivity/query', ({ db, fields }) => {
  const onlyAhead = fields.queryType === '2'
  const found = db.groupActivities.filter(onlyAhead ? isAhead : isRunning)
  return paged(
    found.map((group) => groupRow(db, group)),
    fields,
  )
})

/** Running group buys with the title among their books. */
get('/client/groupActivity/queryGroupActivityByCategory', ({ db, fields }) => {
  const title = db.titles.find(({ newBookId }) => newBookId && newBookId === fields.newBookId)
  const found = db.groupActivities.filter(
    (group) => title && isRunning(group) && group.categoryNames.includes(`《${title.categoryName}》`),
  )
  return paged(
    found.map((group) => groupRow(db, group)),
    fields,
  )
})

get('/client/groupActivity/detail', ({ db, fields }) => groupRow(db, groupOf(db, fields.id)))

get('/client/groupActivityPrice/query', ({ db, fields }) => {
  // The order must match `tierCounts`. The steps come out as 1 to 5, 6 to 10 and 11 to 20 buyers;
  // the first has no step before it, so its minimum is 0 + 1.
  const { maxGroupPrice, realGroupPrice, minGroupPrice } = groupOf(db, fields.groupId)
  return [maxGroupPrice, realGroupPrice, minGroupPrice].map((groupPrice, at) => ({
    groupPrice,
    maxEqualCount: tierCounts[at],
    minCount: (tierCounts[at - 1] ?? 0) + 1,
  }))
})

// Undoes the joining of the names: 《朝花夕拾》《野草》 loses its outer marks and is split at the inner pair
// into two names.
get('/client/groupActivity/getGroupActivityItem', ({ db, fields }) =>
  groupOf(db, fields.id)
    .categoryNames.slice(1, -1)
    .split('》《')
    .map((name) => {
      const { id, newBookId, categoryName, author, fixedPrice, smallImgId, frontImgId } = titleNamed(db, name)
      return { id, newBookId, categoryName, author, fixedPrice, smallImgId, frontImgId }
    }),
)

get('/client/groupActivity/getGroupActivityOrder', ({ db, fields }) =>
  paged(
    buyersOf(db, groupOf(db, fields.id)).map((userId) => faceOf(db, userId)),
    fields,
  ),
)

// The same count as `realGroupCount` in a group's row.
get(
  '/client/groupActivity/getGroupActivityOrderAmount',
  ({ db, fields }) => buyersOf(db, groupOf(db, fields.id)).length,
)
