import type { DateText } from '@/foundation/format/dates'
import { numadd, numsub, orZero, type Amount } from '@/foundation/money'
import type { Bill } from '@/foundation/pay/usePayment'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Flag } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { chargeTypes } from '@/payment/feeCalculateDetail'
import { openPage } from '@/runtime/pages'
import { isNewIn, type NewKind } from './newStatus'

export * from './newStatus'

/** A purchase of new books, on its own or in a group buy. */
export type OrderNew = { id: string } & Sparse<{
  /** Paid in place of `id` where a list row has it. */
  orderId: string
  /** See `newTypes`. */
  orderType: Code
  status: Code
  /** Books, or the bundles of a group buy. */
  amount: number
  /** Despite the name, the image ids of the covers, each followed by a comma. */
  categoryIds: string
  /** The titles as one text. */
  categoryNames: string
  groupId: string
  groupName: string
  /** See `collectTypes`. */
  collectType: Code
  /** The list price, and the price that is charged. */
  buyFee: Amount
  buyActualFee: Amount
  transFee: Amount
  /** See `chargeTypes`. */
  transFeeType: Code
  couponReadTotalMoney: Amount
  couponTransportTotalMoney: Amount
  cardTotalMoney: Amount
  /** Refunded when a group has formed at a lower price. */
  returnMoney: Amount
  expressCompany: string
  expressOrderId: string
  address: string
  addressPerson: string
  addressPhone: string
  /** 1 WeChat, else the balance */
  payMethod: Code
  payTime: DateText
  sendTime: DateText
}>

export type OrderNewItem = Sparse<{ imageId: string; categoryName: string; amount: number }>

type Fees = Omit<OrderNew, 'id'>

/** Books and freight, less the freight coupon and one more deduction; missing amounts count as 0. */
export const totalOf = (order: Fees, books: Amount, withFreight: boolean, deduction: Amount) =>
  numsub(
    numadd(orZero(books), withFreight ? orZero(order.transFee) : 0),
    orZero(order.couponTransportTotalMoney),
    orZero(deduction),
  )

type Freight = Pick<Fees, 'transFeeType'>
const isFreightCharged = ({ transFeeType }: Freight) => Number(transFeeType) === chargeTypes.charged
export const isFreightFree = ({ transFeeType }: Freight) => Number(transFeeType) === chargeTypes.waived

/** What each page shows as an order's total. The rules differ on purpose. */
export const newTotals = {
  /** Rows of the new-book and group-buy lists, and group buys among the recent orders. */
  listRow: (order: Fees) => totalOf(order, order.buyFee, isFreightCharged(order), order.cardTotalMoney),
  /** New books among the recent orders. */
  recentNewBook: (order: Fees) => totalOf(order, order.buyFee, !isFreightFree(order), order.cardTotalMoney),
  newBookDetail: (order: Fees) =>
    totalOf(order, order.buyActualFee, !isFreightFree(order), order.cardTotalMoney),
  groupDetail: (order: Fees) => totalOf(order, order.buyActualFee, !isFreightFree(order), order.returnMoney),
}

/** Nothing when it could not be read. */
export async function readOrderNew(orderId: string, flag?: Flag): Promise<OrderNew | undefined> {
  const order = (await getData<OrderNew>('/client/orderNew/detail', { orderId }, flag)).data
  return order?.status == null ? undefined : { ...order, id: order.id ?? orderId }
}

/** How `usePayment` knows this debt, wherever it is paid. */
export const newBill = (orderId: string): Pick<Bill, 'key' | 'order' | 'state'> => ({
  key: `orderNew:${orderId}`,
  order: { orderId },
  async state() {
    const order = await readOrderNew(orderId, 'wutip')
    if (!order) return undefined
    if (isNewIn(order, 'cancelled', 'groupFailed')) return 'gone'
    return isNewIn(order, 'unpaid') ? 'due' : 'paid'
  },
})

export const openOrderNew = (kind: NewKind, { id }: OrderNew) =>
  openPage(`/pagesmy/pages/other/${kind === 'groupBuy' ? 'loanSlipDetailGroup' : 'loanSlipDetailsNew'}`, {
    id,
  })

export const groupDetails = ({ groupId }: OrderNew) =>
  openPage('/pagesknowledge/pages/groupDetails', { id: groupId })
