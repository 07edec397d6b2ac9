import { time, type DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** A coupon that a user holds. */
export interface Coupon {
  couponId: string
  name?: string | null
  /** Its kind, see `couponKind`. */
  usageAmountRange: Code
  /** What it is worth, and the least that an order must come to. */
  limitSmall: Amount
  orderLimitMoney?: Amount
  startTime?: DateText
  endTime?: DateText
  /** See `couponStatus`. */
  status?: Code
  /** A rule on each line. */
  ruleRemark?: string | null
}

/** Reading coupons pay rents and used copies; goods coupons are shown at a pavilion. */
export const couponKind = { reading: 1, freight: 2, goods: 3, newBook: 4 } as const

export const isKind = ({ usageAmountRange }: Coupon, kind: keyof typeof couponKind) =>
  Number(usageAmountRange) === couponKind[kind]

export const couponStatus = { unused: 1, used: 2, expired: 3 } as const

export const isUnused = ({ status }: Pick<Coupon, 'status'>) => Number(status) === couponStatus.unused

export const endsToday = ({ endTime }: Coupon) => !!endTime && time(endTime, 'day') === time('', 'day')

/** Until when it can be used, with the hour if that is today; the whole period of one that can't be used. */
export function validity(coupon: Coupon, usable = true) {
  const { startTime, endTime } = coupon
  if (!endTime) return ''
  if (!usable && startTime) return `${time(startTime, 'quan')}至${time(endTime, 'quan')}`
  return endsToday(coupon) ? `今日${time(endTime, 'shifen')}到期` : `有效期至${time(endTime, 'quan')}`
}
