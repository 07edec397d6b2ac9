import { momentOf, type DateText } from '@/foundation/format/dates'
import { imageIds } from '@/foundation/format/images'
import type { JoinedTask } from '@/foundation/records/user'
import { rowsIn } from '@/foundation/request/rowsOf'

/** A campaign that the operator has planned. */
export interface ActivityPlan {
  id: string
  /** A campaign code, the name of a free-centre block, or a link (see `campaignLink.ts`). */
  url: string
  showStartTime?: string
  showEndTime?: string
  /** Picture of the activity guide. */
  popUpImage?: string
  newBookImgId?: string
  activityPrizeBeanList?: ActivityPrize[]
}

export interface ActivityPrize {
  id: string
  taskType?: string | number
  /** The task that the user has joined for this prize. */
  userJoinActivity?: JoinedTask
}

/** A free-centre block as the home tab shows it. */
export interface FreePlan extends Omit<ActivityPlan, 'newBookImgId' | 'activityPrizeBeanList'> {
  from: 'shuxianbt' | 'yueduq' | 'xinshu'
  newBookImgId: string[]
  /** `end_time1`: days, hours and minutes that are left for the joined task; "-1" alone when none are. */
  activityPrizeBeanList: (ActivityPrize & { end_time1?: string[] })[]
}

const blocks: Record<string, FreePlan['from']> = {
  免费中心书香补贴: 'shuxianbt',
  免费中心阅读券: 'yueduq',
  免费中心新书: 'xinshu',
}

const isShown = ({ showStartTime, showEndTime }: ActivityPlan, now: number) =>
  now - momentOf(showStartTime) >= 1000 && momentOf(showEndTime) - now >= 1000

/** The free-centre block whose turn it is; of several the last. */
export function currentFreePlan(plans: ActivityPlan[], now = Date.now()): FreePlan | undefined {
  const plan = plans.findLast((plan) => blocks[plan.url] && isShown(plan, now))
  if (!plan) return undefined
  const [first, ...others] = rowsIn(plan.activityPrizeBeanList)
  return {
    ...plan,
    from: blocks[plan.url]!,
    newBookImgId: imageIds(plan.newBookImgId),
    activityPrizeBeanList: first ? [{ ...first, end_time1: [] }, ...others] : [],
  }
}

/** What is left of a joined task as days, hours and minutes, or "-1" when its time is over. */
export function taskTimeLeft(endTime: DateText, now = Date.now()): string[] {
  const minutes = (momentOf(endTime) - now) / 60_000
  if (!(minutes > 0)) return ['-1']
  return [minutes / 1440, (minutes / 60) % 24, minutes % 60].map((part) =>
    String(Math.floor(part)).padStart(2, '0'),
  )
}
