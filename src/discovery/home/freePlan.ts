import { time } from '@/foundation/format/dates'
import { isTaskIn, missingLikes, taskTimeText, type FreePlan } from '@/shell/popups/activityPlan'

export const planTitles = { shuxianbt: '领书香补贴', yueduq: '领阅读券', xinshu: '免费领新书' }

/** What stands beside the title: how long it lasts, or what is still missing. */
export function planNote({ from, activityStartTime, activityEndTime, activityPrizeBeanList }: FreePlan) {
  const [prize] = activityPrizeBeanList
  const task = prize?.userJoinActivity
  const runs = isTaskIn(task, 'collecting')
  if (from === 'xinshu') return runs ? `还差${missingLikes(prize!)}个赞` : ''
  if (!task) {
    const days = [activityStartTime, activityEndTime]
    return days.every(Boolean) ? days.map((day) => time(day, 'qu')).join('~') : ''
  }
  return runs ? taskTimeText(prize!.end_time1) : ''
}
