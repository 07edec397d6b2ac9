import type { Amount } from '@/foundation/money'

/** An amount that the server has fixed, and what it is for: freight coupons (1), reading coupons (2) or the `title`. */
export interface FixedFee {
  couponGroupFee?: Amount
  type: 1 | 2 | -1
  title?: string
}
