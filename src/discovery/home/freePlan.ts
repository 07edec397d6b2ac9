import { time } from '@/foundation/format/dates'
import { formatDuration } from '@/foundation/format/durations'
import type { Amount } from '@/foundation/money'
import type { JoinedTask } from '@/foundation/records/user'
import type { FreePlan } from '@/shell/popups/activityPlan'

export interface Prize {
  id: string
  /** Likes that it takes. */
  recruitNum?: number
  prizeValue?: Amount
  /** How many there are, and how many have been taken. */
  prizeNum?: number
  prizeReceiveNum?: number
  /** `status` 1: the reader collects likes for it. */
  userJoinActivity?: JoinedTask & { status?: number; recruitNum?: number }
  end_time1?: string[]
}

/** The free centre's campaign as the home tab shows it. */
export type HomePlan = Omit<FreePlan, 'activityPrizeBeanList'> & {
  activityStartTime?: string
  activityEndTime?: string
  activityPrizeBeanList: Prize[]
}

export const planTitles = { shuxianbt: '领书香补贴', yueduq: '领阅读券', xinshu: '免费领新书' }

export const missingLikes = ({ recruitNum, userJoinActivity }: Prize) =>
  Math.max(0, (recruitNum ?? 0) - (userJoinActivity?.recruitNum ?? 0))

/** What stands beside the title: how long it lasts, or what is still missing. */
export function planNote({ from, activityStartTime, activityEndTime, activityPrizeBeanList }: HomePlan) {
  const [prize] = activityPrizeBeanList
  const task = prize?.userJoinActivity
  const runs = Number(task?.status) === 1
  if (from === 'xinshu') return runs ? `还差${missingLikes(prize!)}个赞` : ''
  if (!task) {
    const days = [activityStartTime, activityEndTime]
    return days.every(Boolean) ? days.map((day) => time(day, 'qu')).join('~') : ''
  }
  const left = prize!.end_time1 ?? []
  if (!runs || left.length !== 3) return ''
  const [days, hours, minutes] = left.map(Number) as [number, number, number]
  return formatDuration(days * 86400 + hours * 3600 + minutes * 60, {
    minUnit: 'minute',
    minuteLabel: '分',
    zeroText: '不足1分钟',
  })
}
