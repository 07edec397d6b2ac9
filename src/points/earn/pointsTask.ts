import { parseArray } from '@/foundation/format/json'
import { mul, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { multipleOnDay, type PointsCampaign } from './pointsCampaign'

/** A way of earning points. */
export type PointsTask = Sparse<{
  taskType: number | string
  taskName: string
  basePoints: Amount
  thisRoundFinished: boolean
  thisRoundCompletedTimes: Amount
  /** Completions that a round needs. */
  completeQuantity: Amount
  todayFinished: boolean
}>

export const taskTypes = { clockIn: 1, share: 2, invite: 3, publish: 4, browse: 5 } as const

export const taskKinds: Record<string, { btn: string; desc: string; icon: string }> = {
  [taskTypes.clockIn]: {
    btn: '去打卡',
    desc: '每日打卡获得积分，连续打卡奖励奖励更多',
    icon: 'i-tabler-calendar-check',
  },
  [taskTypes.share]: { btn: '去分享', desc: '分享至微信好友', icon: 'i-tabler-share-2' },
  [taskTypes.invite]: { btn: '去邀请', desc: '邀请新人注册并登录，可获得积分', icon: 'i-tabler-user-plus' },
  [taskTypes.publish]: { btn: '去发布', desc: '每日发布内容获得积分', icon: 'i-tabler-pencil' },
  [taskTypes.browse]: { btn: '去浏览', desc: '浏览商品详情页，可获得积分', icon: 'i-tabler-shopping-bag' },
}

const dailyTypes: number[] = [taskTypes.clockIn, taskTypes.publish]

/** What is to be done each day waits again on the next one; the others have rounds of their own. */
export const onNextDay = (task: PointsTask): PointsTask =>
  dailyTypes.includes(Number(task.taskType))
    ? { ...task, thisRoundFinished: false, thisRoundCompletedTimes: 0 }
    : task

export const queryTasks = async () => rowsOf(await getData<PointsTask[]>('/client/user/task/list'))

export const taskOfType = (tasks: PointsTask[] | undefined, type: number) =>
  tasks?.findLast(({ taskType }) => Number(taskType) === type)

export function rewardText({ basePoints }: PointsTask, multiple?: number) {
  const base = Number(basePoints) || 0
  return multiple ? `${mul(base, multiple)}（${multiple}倍）` : String(base)
}

/** From a streak of `days` on, a sign-in is worth `points`. */
interface SignRule {
  days: Amount
  points: Amount
}

/** No text means no rules; undefined when it can't be read. */
export const readSignRules = (text?: string | null) => parseArray<SignRule>(text || '[]')

export interface SignDay {
  label: string
  points: number
  originalPoints: number
  /** Set on the days that the campaign boosts. */
  multiple?: number
}

interface SignTerms {
  basePoints?: Amount
  rules?: SignRule[]
  continuousClockDay?: number
  campaign?: PointsCampaign
}

/** What today and the next four days bring. Of the rules that a day's streak reaches, the last in the list wins. */
export function getSignDays(terms: SignTerms, now?: number): SignDay[] {
  const { basePoints, rules = [], continuousClockDay = 0, campaign } = terms
  return ['今天可领', '明天可领', '后天', '第4天', '第5天'].map((label, offset) => {
    const rule = rules.findLast(({ days }) => continuousClockDay + offset >= Number(days))
    const originalPoints = Number(rule ? rule.points : basePoints) || 0
    const multiple = multipleOnDay(campaign, offset, now)
    return { label, originalPoints, multiple, points: mul(originalPoints, multiple ?? 1) }
  })
}
