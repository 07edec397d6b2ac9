import { momentOf, type DateText } from '@/foundation/format/dates'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

interface Config {
  pointsMultiple?: number | string | null
}

/** The campaign that multiplies the rewards of tasks and sign-ins. */
export interface PointsCampaign {
  id?: string | null
  activityPlanName?: string | null
  configJson: Config
  showStartTime?: DateText
  showEndTime?: DateText
}

function parseLeniently(text: string): unknown {
  for (const attempt of [text, text.replaceAll("'", '"')]) {
    try {
      return JSON.parse(attempt)
    } catch {
      continue
    }
  }
  const found = /pointsMultiple\s*[:=]\s*['"]?(\d+(?:\.\d+)?)/.exec(text)
  return found ? { pointsMultiple: found[1] } : {}
}

/** Operators type the configuration by hand: with curly or single quotes, encoded twice, or as a bare number. */
export function parseConfigJson(configJson: unknown): Config {
  let value = configJson ?? ''
  for (let pass = 0; pass < 3 && typeof value === 'string'; pass++) {
    const text: string = value.replace(/[“”]/g, '"').replace(/[‘’]/g, "'").trim()
    value = text ? (parseLeniently(text) ?? 0) : {}
  }
  if (typeof value === 'object') return value
  return Number.isNaN(Number(value)) ? {} : { pointsMultiple: Number(value) }
}

/** The campaign, also outside its window; undefined when there is none or the request fails. */
export async function getActivityReward(): Promise<PointsCampaign | undefined> {
  const path = '/client/activityPlan/queryWithOutPage?url=points_ratio_activity'
  const [plan] = rowsOf(await getData<PointsCampaign[]>(path)) ?? []
  return plan?.id ? { ...plan, configJson: parseConfigJson(plan.configJson) } : undefined
}

/** Undefined when the configuration yields no usable multiplier. */
export const pointsMultiple = (campaign?: PointsCampaign) =>
  Number(campaign?.configJson.pointsMultiple) || undefined

const midnight = (moment: number) => new Date(moment).setHours(0, 0, 0, 0)

/** Whether the day `offset` days from today lies in the window; the first and the last day count whole. */
export function isActivityActiveOnDay(
  campaign: PointsCampaign | undefined,
  offset: number,
  now = Date.now(),
) {
  if (!campaign?.id) return false
  const day = midnight(new Date(now).setDate(new Date(now).getDate() + offset))
  return midnight(momentOf(campaign.showStartTime)) <= day && day <= midnight(momentOf(campaign.showEndTime))
}

/** The multiplier in force on that day, if any. */
export const multipleOnDay = (campaign: PointsCampaign | undefined, offset: number, now?: number) =>
  isActivityActiveOnDay(campaign, offset, now) ? pointsMultiple(campaign) : undefined
