import { fixed, mul, noAmount, numsub, orZero, type Amount } from '@/foundation/money'
import type { Code } from '@/foundation/status/orderStates'
import { chargesFreight } from '@/payment/feeCalculateDetail'

/** One pavilion's share of the price of used copies. */
export interface OrderSecondFee {
  warehouseCode: string
  addressFullName?: string
  contactNumber?: string
  workTime?: string
  /** 1 freight is charged, 2 it is waived */
  transFeeReduceRuleType?: Code
  /** By title id. */
  itemFees?: Record<string, { deposit?: Amount } | null> | null
}

/** The server's price of a purchase, in yuan. */
export interface PurchaseFee {
  /** What the books cost: used copies, and new books. A fee may hold the other figure too, with another meaning. */
  orderFee?: Amount
  realPrice?: Amount
  couponDeduction?: Amount
  cardTotalMoney?: Amount
  transFee?: Amount
  transFeeReduceRuleType?: Code
  totalPay?: Amount
  /** 3 from a members-only pavilion */
  vipType?: Code
  orderSecondFees?: OrderSecondFee[] | null
  /** Added by the group checkout: 1 taken at a pavilion, 2 by courier */
  collectType?: number
}

export const hasTotal = ({ totalPay }: PurchaseFee) => fixed(totalPay) !== noAmount

/** What the reader gives for the books: money, and what the reading cards hold. */
export const dueOf = (fee?: PurchaseFee) => `${fixed(fee?.totalPay)} ${fixed(orZero(fee?.cardTotalMoney))}`

/** From which sum the books travel free: the freight times `brodiscount`. Empty while a figure is missing. */
export function freeFreightHint(fee: PurchaseFee, bookFee: Amount, brodiscount: Amount) {
  const figures = [fee.transFee, brodiscount, bookFee]
  if (!chargesFreight(fee) || figures.some((figure) => fixed(figure) === noAmount)) return ''
  const threshold = mul(fee.transFee, brodiscount)
  return `购买图书满${fixed(threshold)}元可免运费 （还差${numsub(threshold, bookFee)}元）`
}
