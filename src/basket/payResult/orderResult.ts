import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import { loanStatus, type OrderLoan } from '@/loans/shared/orderLoan'

/** The order of a result page, as far as it reads it: a loan, or a purchase of used copies. */
export type ResultOrder = Pick<
  OrderLoan,
  'id' | 'status' | 'collectType' | 'transDistributionType' | 'orderVerifyType' | 'warehouseCode'
>

interface Kind {
  /** Before every path of its requests. */
  path: string
  /** Of its write-off code. */
  orderType: 1 | 2
  /** Its states in which there are no books. */
  failed: readonly number[]
  /** Its page, and the list of all of its kind. */
  detail: string
  list: string
  /** As the page for taking the books calls it. */
  take: 'borrow' | 'second'
}

export const loans: Kind = {
  path: '/client/orderLoan',
  orderType: 1,
  failed: [loanStatus.cancelled, loanStatus.notFound],
  detail: '/pageshome/pages/other/loanSlipDetails',
  list: '/pagesmy/pages/other/borrowedList',
  take: 'borrow',
}

export const purchases: Kind = {
  path: '/client/orderSecond',
  orderType: 2,
  failed: [9, 10],
  detail: '/pagesmy/pages/other/loanSlipDetailSecond',
  list: '/pagesmy/pages/other/attention',
  take: 'second',
}

export type Result = 'pending' | 'failed' | 'success'

/** How a checkout has ended. `paid`: WeChat has the money, though the order may not know it yet. */
export function resultOf({ failed }: Kind, { status }: Pick<ResultOrder, 'status'>, paid = false): Result {
  if (failed.includes(Number(status))) return 'failed'
  return Number(status) === loanStatus.unpaid && !paid ? 'pending' : 'success'
}

/** What comes next: the books are taken there or wait for word; whatever else is, is done. */
export function nextSteps(order: ResultOrder, isScanBook: boolean): 'take' | 'wait' | 'done' {
  if (isScanBook || Number(order.collectType) === 2) return 'done'
  return Number(order.transDistributionType) === 1 ? 'wait' : 'take'
}

/** The picture of a copy: bought ones have a photo of their own. */
export const copyCover = ({ smallImgId, frontImgId, qualifiedImg }: LoanOrderItem, isPurchase: boolean) =>
  smallImgId || frontImgId || (isPurchase && qualifiedImg) || ''
