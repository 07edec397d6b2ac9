import type { DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Bill } from '@/foundation/pay/usePayment'
import { fetchTypes } from '@/foundation/records/bookWarehouse'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Flag } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import { awaitsScan, isByScan, takenThere } from '@/loans/shared/orderLoan'
import { openPage } from '@/runtime/pages'
import { isFreightFree, totalOf } from './orderNew'
import { isSecondIn } from './secondStatus'

export * from './secondStatus'

/** A purchase of used copies from a pavilion. */
export type OrderSecond = { id: string } & Sparse<{
  status: Code
  /** "2" marks an order in a personal study, which the same paths answer. */
  orderSource: Code
  orderType: Code
  /** Books. */
  amount: number
  /** See `collectTypes`. */
  collectType: Code
  warehouseCode: string
  warehouseType: Code
  /** See `orderedBy`. */
  warehouseItemType: Code
  /** See `verifyTypes`. */
  orderVerifyType: Code
  /** The loan whose books it buys out. */
  orderLoanId: string
  /** Set once the pavilion has been rated. */
  evaluateId: string
  /** The price of the books. */
  orderFee: Amount
  transFee: Amount
  /** See `chargeTypes`. */
  transFeeType: Code
  couponTransportTotalMoney: Amount
  cardTotalMoney: Amount
  /** Refunded for copies that were not found. */
  cancelItemFee: Amount
  expressCompany: string
  expressOrderId: string
  /** 1 WeChat, else the balance */
  payMethod: Code
  payTime: DateText
  sendTime: DateText
}>

/** A bought copy; for its `status` see `isRefunded`. */
export type OrderSecondItem = LoanOrderItem & Sparse<{ secondHandFineness: Code; secondPrice: Amount }>

/** `cancelItemFee` is listed beside this total and not subtracted. */
export const secondTotal = (order: OrderSecond) =>
  totalOf(order, order.orderFee, !isFreightFree(order), order.cardTotalMoney)

/** A copy scanned at its shelf is shown to the keeper on the way out, where the pavilion asks for that. */
export const needsWriteOff = (order: OrderSecond, orderFetchType: number) =>
  orderFetchType === fetchTypes.byScan && isByScan(order) && takenThere(order)

export const awaitsWriteOff = (order: OrderSecond, orderFetchType: number) =>
  needsWriteOff(order, orderFetchType) && isSecondIn(order, 'done', 'toTake') && awaitsScan(order)

export type SecondAction = 'cancel' | 'pay' | 'take' | 'continueWithFound' | 'rate'

/** What the reader can do next, the main action last. */
export function secondActions(order: OrderSecond): SecondAction[] {
  if (isSecondIn(order, 'unpaid')) return ['cancel', 'pay']
  if (isSecondIn(order, 'paid', 'notFound')) return ['cancel']
  if (isSecondIn(order, 'toTake')) return ['cancel', 'take']
  if (isSecondIn(order, 'partlyFound')) return ['cancel', 'continueWithFound']
  return isSecondIn(order, 'done') && !order.evaluateId ? ['rate'] : []
}

/** Nothing when it could not be read. */
export async function readOrderSecond(orderId: string, flag?: Flag): Promise<OrderSecond | undefined> {
  const order = (await getData<OrderSecond>('/client/orderSecond/detail', { orderId }, flag)).data
  return order?.status == null ? undefined : { ...order, id: order.id ?? orderId }
}

/** How `usePayment` knows this debt, wherever it is paid. */
export const secondBill = (orderId: string): Pick<Bill, 'key' | 'order' | 'state'> => ({
  key: `orderSecond:${orderId}`,
  order: { orderId },
  async state() {
    const order = await readOrderSecond(orderId, 'wutip')
    if (!order) return undefined
    if (isSecondIn(order, 'cancelled')) return 'gone'
    return isSecondIn(order, 'unpaid') ? 'due' : 'paid'
  },
})

export const openOrderSecond = ({ id }: Pick<OrderSecond, 'id'>) =>
  openPage('/pagesmy/pages/other/loanSlipDetailSecond', { id })

type AtPavilion = Pick<OrderSecond, 'id' | 'warehouseCode'>

export const takeSecond = ({ id, warehouseCode }: AtPavilion) =>
  openPage('/pageshome/pages/other/takeTheBook', { type: 'second', id, warehouseCode })

export const rateSecond = ({ id, warehouseCode }: AtPavilion) =>
  openPage('/pageshome/pages/evaluation', { id, warehouseCode: warehouseCode ?? '', orderType: 'second' })
