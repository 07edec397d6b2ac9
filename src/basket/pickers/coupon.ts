import { time, type DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** A coupon in the list of a checkout. */
export interface Coupon {
  couponId: string
  name?: string | null
  /** 1 can be used for this order, 2 not */
  availableStatus: Code
  /** 1 for rents and used copies, 2 for freight, 4 for new books */
  usageAmountRange: Code
  /** What it is worth, and the least that an order must come to. */
  limitSmall: Amount
  orderLimitMoney?: Amount
  startTime?: DateText
  endTime?: DateText
  /** A rule on each line. */
  ruleRemark?: string | null
}

/** A coupon as a checkout finds it in storage. */
export interface ChosenCoupon extends Coupon {
  /** Its place in the list. */
  scSelectIndex?: number
}

/** The two kinds of coupons that an order takes one of each: where the choice is left, and how the list is titled. */
export const couponKinds = {
  1: { title: '阅读券', key: 'selectquan' },
  2: { title: '运费券', key: 'select2quan' },
} as const

export const isFreight = ({ usageAmountRange }: Coupon) => Number(usageAmountRange) === 2
export const isFree = ({ usageAmountRange }: Coupon) => Number(usageAmountRange) === 4
export const isUsable = ({ availableStatus }: Coupon) => Number(availableStatus) === 1

/** Until when it can be used; one that ends today tells the hour. */
export function validity(coupon: Coupon) {
  const { startTime, endTime } = coupon
  if (!endTime) return ''
  if (!isUsable(coupon) && startTime) return `${time(startTime, 'quan')}至${time(endTime, 'quan')}`
  const endsToday = time(endTime, 'day') === time('', 'day')
  return endsToday ? `今日${time(endTime, 'shifen')}到期` : `有效期至${time(endTime, 'quan')}`
}

export const ruleLines = ({ ruleRemark }: Coupon) => (ruleRemark ?? '').split(/[\r\n]+/).filter(Boolean)
