import type { Amount } from '@/foundation/money'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { depositWaivers } from './loanCodes'

export interface BookPrice {
  /** Why it costs nothing; else `price` tells what it costs. */
  free?: string
  price?: Amount
  /** What others would pay. */
  before?: string
}

const deposits: Record<number, string> = {
  [depositWaivers.sharedBooks]: '共享图书免押金',
  [depositWaivers.internal]: '内部书阁免押金',
  [depositWaivers.member]: '会员免押金',
  [depositWaivers.credit]: '信用额度支付',
}

/** Why no deposit has to be paid; nothing when one has, or when there is enough. */
export const depositWaiver = ({ freeDeposiType }: FeeCalculateDetail) => deposits[Number(freeDeposiType)]
