import type { Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'

/** A package of coupons on sale. */
export interface CouponGroup {
  id: string
  /** See `groupTypes`. */
  type?: Code
  couponGroupFee?: Amount
  /** The face value of one coupon, and how many a package holds. */
  limitSmall?: Amount
  amount?: Amount
  /** Coupons on offer in all, and those already taken. */
  total?: Amount
  userGetCount?: Amount
  ruleRemark?: string | null
}

/** The coupons in a package. */
export const groupTypes = { freight: 1, reading: 2 } as const

/** Fewer coupons are left than one package holds. Without a known stock the server decides. */
export const isSoldOut = ({ total, userGetCount, amount }: CouponGroup) =>
  total != null && Number(total) - Number(userGetCount ?? 0) - Number(amount ?? 0) < 0

export const isFreightGroup = ({ type }: CouponGroup) => Number(type) === groupTypes.freight
