import { momentOf, time } from '@/foundation/format/dates'
import {
  activityStatus,
  hasRegistration,
  isActivityIn,
  isFamily,
  isIndividual,
  lacksSummary,
  type ActivityWarehouse,
} from '../shared/activity'
import { inStates, type ActivityRegistration } from '../shared/activityRegistration'

const labels = {
  open: { text: '报名中', tone: 'badge-success' },
  preparing: { text: '准备中', tone: 'badge-brand' },
  running: { text: '进行中', tone: 'badge-brand' },
  ended: { text: '已结束', tone: 'badge-soft' },
  cancelled: { text: '已取消', tone: 'badge-soft' },
}

/** The phase as organisers name it. `status` is the local one. */
export function getStatusText(activity: ActivityWarehouse, status: number, now = Date.now()) {
  const start = momentOf(activity.activityTime)
  if (status === activityStatus.ended) return labels.ended
  if (status === activityStatus.cancelled) return labels.cancelled
  if (!activity.activityEndTime) return labels.open
  if (status === activityStatus.signUpOver) return start < now ? labels.running : labels.preparing
  if (status !== activityStatus.open) return
  if (hasRegistration(activity) && momentOf(activity.registrationDeadline) > now) return labels.open
  if (!hasRegistration(activity) && start > now) return labels.preparing
  if (start < now && momentOf(activity.activityEndTime) > now) return labels.running
}

const getCurrentTime = () => time('', 'jie').replaceAll('/', '-')

/** The tabs of the organiser's lists. A range is two times joined by "_"; an empty side is open. */
export const activeFilterList: { name: string; fields: (now?: string) => object }[] = [
  { name: '全部', fields: () => ({ status: '' }) },
  {
    name: '报名中',
    fields: () => ({ status: 2, registrationFormArr: '1,2', registrationDeadlines: `${getCurrentTime()}_` }),
  },
  { name: '准备中', fields: () => ({ statusType: 2 }) },
  {
    name: '进行中',
    fields: (now = getCurrentTime()) => ({
      statusArr: '2,3',
      activityTimes: `_${now}`,
      activityEndTimes: `${now}_`,
    }),
  },
  { name: '已结束', fields: () => ({ statusArr: '4,5' }) },
]

/** A cancelled activity can't be summarised. */
export const awaitsSummary = (activity: ActivityWarehouse) =>
  lacksSummary(activity) && !isActivityIn(activity, 'cancelled') && hasRegistration(activity)

/** The groups of the list of people that have anybody in them. */
export function registrantGroups(rows: readonly ActivityRegistration[], activity: ActivityWarehouse) {
  function sizeOf(list: ActivityRegistration[]) {
    const sum = (name: 'adultCount' | 'childCount') =>
      list.reduce((all, row) => all + (Number(row[name]) || 0), 0)
    if (isFamily(activity))
      return `(${list.length}个家庭、${sum('adultCount')}个大人、${sum('childCount')}个小孩)`
    return isIndividual(activity) ? `(${list.length}个人)` : ''
  }
  return [
    { title: '报名用户', list: inStates(rows, 'registered') },
    { title: '候补用户', list: inStates(rows, 'waiting', 'promoted') },
    { title: '取消报名用户', list: inStates(rows, 'cancelled') },
  ].flatMap((group) => (group.list.length ? { ...group, size: sizeOf(group.list) } : []))
}
