import { momentOf, type DateText } from '@/foundation/format/dates'
import { formatDuration } from '@/foundation/format/durations'
import { imageIds } from '@/foundation/format/images'
import { twoDigits } from '@/foundation/format/text'
import type { Amount } from '@/foundation/money'
import type { JoinedTask } from '@/foundation/records/user'
import { rowsIn } from '@/foundation/request/rowsOf'

export * from './taskStatus'

/** A campaign that the operator has planned. */
export interface ActivityPlan {
  id: string
  /** A campaign code, the name of a free-centre block, or a link (see `campaignLink.ts`). */
  url: string
  activityPlanName?: string | null
  /** Its settings or rules: JSON, at times encoded twice or already decoded, or a plain text. */
  configJson?: unknown
  config_json?: unknown
  showStartTime?: string
  showEndTime?: string
  /** When its prize can be had. */
  activityStartTime?: string
  activityEndTime?: string
  /** How often a reader may receive its coupon. */
  activityReceiveCouponCount?: number | null
  bannerImage?: string | null
  /** Picture of the activity guide. */
  popUpImage?: string
  newBookImgId?: string
  activityPrizeBeanList?: ActivityPrize[]
}

export interface ActivityPrize {
  id: string
  taskType?: string | number
  /** Likes that it takes. */
  recruitNum?: number
  prizeValue?: Amount
  /** How many there are, and how many have been taken. */
  prizeNum?: number
  prizeReceiveNum?: number
  /** The user's task in this plan; it stands on the first prize only. */
  userJoinActivity?: UserJoinActivity | null
  /** Days, hours and minutes that are left for the task; "-1" alone when none are. */
  end_time1?: string[]
}

interface UserJoinActivity extends JoinedTask {
  /** See `taskStatus`. */
  status?: number | string
  /** Likes collected. */
  recruitNum?: number
  /** The post that was published for a new book. */
  taskId?: string | null
}

/** A free-centre block as it is shown. */
export interface FreePlan extends Omit<ActivityPlan, 'newBookImgId' | 'activityPrizeBeanList'> {
  from: 'shuxianbt' | 'yueduq' | 'xinshu'
  newBookImgId: string[]
  activityPrizeBeanList: ActivityPrize[]
}

export const freeKinds: Record<string, FreePlan['from']> = {
  免费中心书香补贴: 'shuxianbt',
  免费中心阅读券: 'yueduq',
  免费中心新书: 'xinshu',
}

export const isShown = ({ showStartTime, showEndTime }: ActivityPlan, now = Date.now()) =>
  now - momentOf(showStartTime) >= 1000 && momentOf(showEndTime) - now >= 1000

/** The free-centre block whose turn it is; of several the last. */
export function currentFreePlan(plans: ActivityPlan[], now = Date.now()): FreePlan | undefined {
  const plan = plans.findLast((plan) => freeKinds[plan.url] && isShown(plan, now))
  if (!plan) return undefined
  const [first, ...others] = rowsIn(plan.activityPrizeBeanList)
  return {
    ...plan,
    from: freeKinds[plan.url]!,
    newBookImgId: imageIds(plan.newBookImgId),
    activityPrizeBeanList: first ? [{ ...first, end_time1: [] }, ...others] : [],
  }
}

/** What is left of a joined task as days, hours and minutes, or "-1" when its time is over. */
export function taskTimeLeft(endTime: DateText, now = Date.now()): string[] {
  const minutes = (momentOf(endTime) - now) / 60_000
  if (!(minutes > 0)) return ['-1']
  return [minutes / 1440, (minutes / 60) % 24, minutes % 60].map((part) => twoDigits(Math.floor(part)))
}

/** The parts of `taskTimeLeft` as "2天5分"; empty when the time is over. */
export function taskTimeText(left: string[] = []) {
  if (left.length !== 3) return ''
  const [days, hours, minutes] = left.map((part) => Number(part) || 0) as [number, number, number]
  return formatDuration(days * 86400 + hours * 3600 + minutes * 60, {
    minUnit: 'minute',
    minuteLabel: '分',
    zeroText: '不足1分钟',
  })
}

export const missingLikes = ({ recruitNum, userJoinActivity }: ActivityPrize) =>
  Math.max(0, (recruitNum ?? 0) - (userJoinActivity?.recruitNum ?? 0))

export const isLeft = ({ prizeNum, prizeReceiveNum }: ActivityPrize) =>
  Number(prizeNum ?? 0) > Number(prizeReceiveNum ?? 0)
