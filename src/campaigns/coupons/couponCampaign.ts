import { shownDate, timeSub } from '@/foundation/format/dates'
import type { ActivityPlan } from '@/shell/popups/activityPlan'

/** "gone": the reader has the prize, or none is left. */
export type CampaignState = 'ahead' | 'open' | 'gone' | 'ended'

export type RuleBlock = [label: string, lines: string[]]

/** What the times alone say; nothing within a second of the start or the end. */
export function stateByTime({ activityStartTime, activityEndTime }: ActivityPlan): CampaignState | undefined {
  const start = timeSub(activityStartTime, '', 'second')
  const end = timeSub(activityEndTime, '', 'second')
  if (start > 0) return 'ahead'
  if (start < 0 && end > 0) return 'open'
  return start < 0 && end < 0 ? 'ended' : undefined
}

function settingsOf(config: unknown): Record<string, unknown> {
  try {
    for (let round = 0; round < 2 && typeof config === 'string'; round++) config = JSON.parse(config)
  } catch {
    return {}
  }
  return config && typeof config === 'object' ? (config as Record<string, unknown>) : {}
}

function linesOf(value: unknown) {
  if (typeof value === 'string') return value.split(/\r?\n/).filter((line) => line.trim())
  return Array.isArray(value) ? value.map((line) => String(line ?? '')).filter(Boolean) : []
}

const ruleKeys: [label: string, keys: string[], usual: string[]][] = [
  ['互动规则：', ['ruleRemark'], ['每位用户可参与领取阅读券1次。']],
  [
    '活动奖品：',
    ['prizeRemark', 'activityPrizeRemark', 'awardRemark', 'rewardRemark'],
    ['最高10元，最低2元，领完为止。'],
  ],
  [
    '兑奖规则：',
    ['exchangeRemark'],
    [
      '1.中奖后奖券已自动放入【我的阅读券】中。',
      '2.本活动中所有阅读券仅限Pagora借阅费用抵扣。',
      '3.使用有效期以具体阅读券内容为准。',
      '4.本活动最终解释权归Pagora所有。',
    ],
  ],
]

/** The rules in a campaign's settings, and the usual ones for what they leave out. */
export function couponRules(config?: unknown): RuleBlock[] {
  const settings = settingsOf(config)
  return ruleKeys.map(([label, keys, usual]) => [
    label,
    keys.map((key) => linesOf(settings[key])).find((lines) => lines.length) ?? usual,
  ])
}

/** Its period as a block of the rules; without lines, and so not shown, while the campaign is unknown. */
export const periodRule = (plan?: ActivityPlan): RuleBlock => [
  '活动时间：',
  plan ? [`${shownDate(plan.activityStartTime) || '-'} 至 ${shownDate(plan.activityEndTime) || '-'}`] : [],
]
