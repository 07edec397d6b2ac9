import { paidBy } from '@/foundation/pay/payMethods'
import { collectTypes } from '@/foundation/records/collectTypes'
import { chargeTypes } from '@/payment/feeCalculateDetail'
import { less, sum } from '../framework/amounts'
import type { Db } from '../framework/records'

/** What orders of used copies and of new books have in common. */
export interface Purchase {
  id: string
  userId: string
  status: number
  /** See `collectTypes`. */
  collectType: 1 | 2
  amount: number
  transFee: number
  /** See `chargeTypes`. */
  transFeeType: 1 | 2
  couponReadTotalMoney: number
  couponTransportTotalMoney: number
  cardTotalMoney: number
  /** The coupons and reading cards that a cancellation gives back. */
  couponIds: string[]
  cardUses: { id: string; amount: number }[]
  address: string
  addressPerson: string
  addressPhone: string
  expressCompany: string
  expressOrderId: string
  payMethod: 1 | 2
  orderTime: string
  payTime: string
  sendTime: string
  /** Why it was cancelled. */
  remark: string
}

export const blankPurchase = (): Omit<Purchase, 'id' | 'userId' | 'amount' | 'orderTime'> => ({
  // Unpaid, whatever is bought.
  status: 1,
  collectType: collectTypes.self,
  transFee: 0,
  transFeeType: chargeTypes.charged,
  couponReadTotalMoney: 0,
  couponTransportTotalMoney: 0,
  cardTotalMoney: 0,
  couponIds: [],
  cardUses: [],
  address: '',
  addressPerson: '',
  addressPhone: '',
  expressCompany: '',
  expressOrderId: '',
  payMethod: paidBy.balance,
  payTime: '',
  sendTime: '',
  remark: '',
})

/** Books and freight, less the freight coupon and the reading cards. */
export const dueFor = (order: Purchase, books: number) =>
  less(
    sum([books, order.transFeeType === chargeTypes.waived ? 0 : order.transFee]),
    order.couponTransportTotalMoney,
    order.cardTotalMoney,
  )

/** A delivery to the first reader's home, for seeds. */
export function toHome(db: Db) {
  const { province, city, county, address, name, mobile } = db.addresses[0]!
  return {
    collectType: collectTypes.courier,
    transFee: 8,
    address: province + city + county + address,
    addressPerson: name,
    addressPhone: mobile,
  } as const
}

export const waybill = (orderId: string) => ({
  expressCompany: '京东快递',
  expressOrderId: `JDV${orderId.slice(-12)}`,
})

/** A list as the server sends it: a comma follows each entry. */
export const withCommas = (entries: string[]) => entries.map((entry) => `${entry},`).join('')

export const newestFirst = <Order extends { orderTime: string }>(orders: Order[]) =>
  orders.toSorted((one, other) => other.orderTime.localeCompare(one.orderTime))
