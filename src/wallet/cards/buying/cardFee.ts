import { fixed, mul, numsub, type Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'
import { chargesFreight } from '@/payment/feeCalculateDetail'

/** What the server says that a purchase of cards costs. */
export interface CardFee {
  /** The cards alone. */
  realPrice?: Amount
  transFee?: Amount
  /** 1 the freight is charged, 2 waived */
  transFeeReduceRuleType?: Code
  totalPay?: Amount
}

/** A missing total is unknown, never 0: an order of 0 is paid without asking. */
export const hasTotal = (fee?: CardFee | null): fee is CardFee => parseFloat(String(fee?.totalPay)) >= 0

/** Freight is waived from a multiple of itself on; says how much more that takes. */
export function freeFreightHint(fee: CardFee, factor: Amount) {
  const { transFee, realPrice } = fee
  const threshold = fixed(mul(transFee, factor))
  const missing = numsub(threshold, realPrice)
  const applies = chargesFreight(fee) && Number(missing) > 0
  return applies ? `购买满${threshold}元可免运费 （还差${missing}元）` : ''
}
