import { imageAddresses, type ImageValue } from '@/foundation/format/images'
import { jiequName } from '@/foundation/format/text'
import type { Sparse } from '@/foundation/records/sparse'

export interface ContentBlock {
  type: 'text' | 'image' | (string & {})
  /** The text, or an image id or address. */
  value: string
}

type Blocks = string | readonly Sparse<ContentBlock>[]
type Code = string | number

/** An activity as the posters read it. */
export type PosterActivity = { id: Code } & Sparse<{
  activityName: string
  /** Blocks, also as JSON text; the introduction may be plain text. */
  activityIntroduction: Blocks
  summaryContent: Blocks
  /** 2 the summary is written */
  summaryStatus: Code
  promotionImage: ImageValue
  warehouseName: string
  /** Start and end as one text. */
  activityTimeShow: string
  province: string
  city: string
  county: string
  address: string
  /** 1 for single people, 2 for families, 3 no sign-up */
  registrationForm: Code
  /** Fee type 1 is free. */
  registrationFeeType: Code
  registrationFee: Code
  adultFeeType: Code
  adultFeeAmount: Code
  childFeeType: Code
  childFeeAmount: Code
}>

export type RowLabel = '书阁：' | '时间：' | '地点：' | '费用：'

/** What stands on a poster, from top to bottom. */
export interface PosterContent {
  kind: 'activity' | 'summary'
  title: string
  blocks: ContentBlock[]
  promotion: string[]
  rows: [label: RowLabel, value: string][]
  signUp: boolean
}

const mostPictures = 3
const titleLength = 15

function listOf(blocks: Blocks | null | undefined): Sparse<ContentBlock>[] | undefined {
  try {
    const list: unknown = typeof blocks === 'string' ? JSON.parse(blocks) : blocks
    return Array.isArray(list) ? list.filter(Boolean) : undefined
  } catch {
    return undefined
  }
}

function introductionOf({ activityIntroduction: given }: PosterActivity): ContentBlock[] {
  const lines = typeof given === 'string' ? given.split('\n') : []
  const blocks = listOf(given) ?? lines.map((line) => ({ type: 'text', value: line.trim() }))
  return blocks.flatMap(({ type, value }) => (type && value ? { type, value: String(value) } : []))
}

function summaryOf({ summaryContent }: PosterActivity): ContentBlock[] {
  const blocks = listOf(summaryContent || [])
  if (!blocks || blocks.some(({ type, value }) => type === 'text' && typeof value !== 'string'))
    throw new Error('The summary could not be read')
  let pictures = 0
  return blocks
    .filter(({ type }) => type === 'text' || (type === 'image' && ++pictures <= mostPictures))
    .map(({ type, value }) => ({ type: type!, value: String(value ?? '') }))
}

function feeOf(activity: PosterActivity) {
  const fee = (type?: Code | null, amount?: Code | null) =>
    Number(type) === 1 ? '免费' : `¥${amount || 0}元`
  const form = Number(activity.registrationForm)
  if (form === 1) return fee(activity.registrationFeeType, activity.registrationFee)
  if (form !== 2) return ''
  const { adultFeeType, adultFeeAmount, childFeeType, childFeeAmount } = activity
  return `大人${fee(adultFeeType, adultFeeAmount)}，小孩${fee(childFeeType, childFeeAmount)}`
}

const rowsOf = (activity: PosterActivity, place: string): PosterContent['rows'] => [
  ['书阁：', activity.warehouseName ?? ''],
  ['时间：', activity.activityTimeShow ?? ''],
  ['地点：', place],
]

export function activityContent(activity: PosterActivity): PosterContent {
  const { province, city, county, address } = activity
  const signUp = Number(activity.registrationForm) !== 3
  const rows = rowsOf(activity, [province, city, county, address].join(''))
  if (signUp) rows.push(['费用：', feeOf(activity)])
  return {
    kind: 'activity',
    title: jiequName(activity.activityName || '活动海报', titleLength),
    blocks: introductionOf(activity),
    promotion: imageAddresses(activity.promotionImage).slice(0, mostPictures),
    rows,
    signUp,
  }
}

/** Throws when the summary can't be read. */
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
