import type { ActivityWarehouse } from '@/activities/shared/activity'
import { imageAddresses } from '@/foundation/format/images'
import { jiequName } from '@/foundation/format/text'
import type { Amount } from '@/foundation/money'
import { wholeAddress } from '@/foundation/place/addressRules'
import { activityBlockList, type Block } from '@/foundation/records/activityBlocks'
import type { Code } from '@/foundation/status/orderStates'

/** `activityTimeShow` is start and end as one text. */
export type PosterActivity = ActivityWarehouse & { activityTimeShow?: string }

export type RowLabel = '书阁：' | '时间：' | '地点：' | '费用：'

/** What stands on a poster, from top to bottom. */
export interface PosterContent {
  kind: 'activity' | 'summary'
  title: string
  blocks: Block[]
  promotion: string[]
  rows: [label: RowLabel, value: string][]
  signUp: boolean
}

const mostPictures = 3
const titleLength = 15

function summaryOf({ summaryContent }: PosterActivity) {
  let pictures = 0
  return activityBlockList(summaryContent).filter(({ type }) => type === 'text' || ++pictures <= mostPictures)
}

/** Who can register for an activity. */
const forms = { individuals: 1, families: 2, nobody: 3 } as const

function feeOf(activity: PosterActivity) {
  const fee = (type?: Code, amount?: Amount) => (Number(type) === 1 ? '免费' : `¥${amount || 0}元`)
  const form = Number(activity.registrationForm)
  if (form === forms.individuals) return fee(activity.registrationFeeType, activity.registrationFee)
  if (form !== forms.families) return ''
  const { adultFeeType, adultFeeAmount, childFeeType, childFeeAmount } = activity
  return `大人${fee(adultFeeType, adultFeeAmount)}，小孩${fee(childFeeType, childFeeAmount)}`
}

const rowsOf = (activity: PosterActivity, place: string): PosterContent['rows'] => [
  ['书阁：', activity.warehouseName ?? ''],
  ['时间：', activity.activityTimeShow ?? ''],
  ['地点：', place],
]

export function activityContent(activity: PosterActivity): PosterContent {
  const signUp = Number(activity.registrationForm) !== forms.nobody
  const rows = rowsOf(activity, wholeAddress(activity))
  if (signUp) rows.push(['费用：', feeOf(activity)])
  return {
    kind: 'activity',
    title: jiequName(activity.activityName || '活动海报', titleLength),
    blocks: activityBlockList(activity.activityIntroduction),
    promotion: imageAddresses(activity.promotionImage).slice(0, mostPictures),
    rows,
    signUp,
  }
}

export const summaryContent = (activity: PosterActivity): PosterContent => ({
  kind: 'summary',
  title: jiequName(`活动总结-${activity.activityName ?? ''}`, titleLength),
  blocks: summaryOf(activity),
  promotion: [],
  rows: rowsOf(activity, activity.address ?? ''),
  signUp: false,
})

/** The ids and addresses of a poster's pictures. */
export const picturesOf = ({ promotion, blocks }: PosterContent) => [
  ...promotion,
  ...blocks.flatMap(({ type, value }) => (type === 'image' && value.trim() ? value : [])),
]
