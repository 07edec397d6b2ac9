import type { PayResult } from '@/foundation/pay/payments'
import { writeOffKinds } from '@/foundation/writeOff/writeOffCodes'
import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import { comesByCourier, loanStatus, waitsForNotice, type OrderLoan } from '@/loans/shared/orderLoan'
import { secondStatus } from '@/orders/shared/orderSecond'
import type { PageAddress } from '@/runtime/pages'

/** The order of a result page, as far as it reads it: a loan, or a purchase of used copies. */
export type ResultOrder = Pick<
  OrderLoan,
  'id' | 'status' | 'collectType' | 'transDistributionType' | 'orderVerifyType' | 'warehouseCode'
>

interface Kind {
  /** Prefix of its request paths. */
  path: '/client/orderLoan' | '/client/orderSecond'
  /** Of its write-off code. */
  orderType: number
  /** The statuses that show the failure view. */
  failed: readonly number[]
  /** Its page, and the list of all of its kind. */
  detail: PageAddress
  list: PageAddress
  /** The `type` of the pick-up page. */
  take: 'borrow' | 'second'
}

export const loans: Kind = {
  path: '/client/orderLoan',
  orderType: writeOffKinds.loan,
  failed: [loanStatus.cancelled, loanStatus.notFound],
  detail: '/pageshome/pages/other/loanSlipDetails',
  list: '/pagesmy/pages/other/borrowedList',
  take: 'borrow',
}

export const purchases: Kind = {
  path: '/client/orderSecond',
  orderType: writeOffKinds.usedBook,
  failed: [secondStatus.cancelled, secondStatus.notFound],
  detail: '/pagesmy/pages/other/loanSlipDetailSecond',
  list: '/pagesmy/pages/other/attention',
  take: 'second',
}

type Result = 'pending' | 'failed' | 'success'

/**
 * How a checkout has ended; undefined while that is unknown. `payResult` is the state of its WeChat payment, if it had
 * one: the order hears of a payment late, so "unpaid" counts only once that payment can't succeed any more.
 */
export function resultOf(
  { failed }: Kind,
  order?: Pick<ResultOrder, 'status'>,
  payResult?: PayResult,
): Result | undefined {
  const status = Number(order?.status)
  if (failed.includes(status)) return 'failed'
  if (status > loanStatus.unpaid || payResult === 'SUCCESS') return 'success'
  if (payResult === 'INITIAL') return undefined
  return status || payResult ? 'pending' : undefined
}

/** Which buttons a paid order gets: pick up now, wait for a notice, or just finish. */
export function nextSteps(order: ResultOrder, isScanBook: boolean): 'take' | 'wait' | 'done' {
  if (isScanBook || comesByCourier(order)) return 'done'
  return waitsForNotice(order) ? 'wait' : 'take'
}

/** The picture of a copy: bought ones have a photo of their own. */
export const copyCover = ({ smallImgId, frontImgId, qualifiedImg }: LoanOrderItem, isPurchase: boolean) =>
  smallImgId || frontImgId || (isPurchase && qualifiedImg) || ''
