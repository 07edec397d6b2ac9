import type { Code } from '@/foundation/status/orderStates'
import type { Coupon } from '@/wallet/shared/coupon'

/** A coupon in the list of a checkout. */
export interface OfferedCoupon extends Coupon {
  /** 1 can be used for this order, 2 not */
  availableStatus: Code
}

/** A coupon as a checkout finds it in storage. */
export interface ChosenCoupon extends OfferedCoupon {
  /** Its place in the list. */
  scSelectIndex?: number
}

/** An order takes one coupon of each kind: how their list is titled, and where the choice is left. */
export const readingCoupons = { title: '阅读券', key: 'selectquan' } as const
export const freightCoupons = { title: '运费券', key: 'select2quan' } as const

export const isUsable = ({ availableStatus }: OfferedCoupon) => Number(availableStatus) === 1
