import { time } from '@/foundation/format/dates'
import type { ActivityPlan } from '@/shell/popups/activityPlan'

/** Campaigns under the month in which they are first shown, in the server's order. One without a date is of now. */
export function byMonth(plans: readonly ActivityPlan[]) {
  const months = new Map<string, ActivityPlan[]>()
  for (const plan of plans) {
    const yearMonth = time(plan.showStartTime || '', 'day').slice(0, 7)
    months.set(yearMonth, [...(months.get(yearMonth) ?? []), plan])
  }
  return [...months]
}
