import type { Amount } from '@/foundation/money'

/** An amount that the server has fixed, and what it is for. */
export interface FixedFee {
  couponGroupFee?: Amount
  title: string
}
