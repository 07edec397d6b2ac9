import { mul } from '@/foundation/money'
import { paidBy } from '@/foundation/pay/payMethods'
import { wholeAddress } from '@/foundation/place/addressRules'
import {
  byPoints,
  collectTypes,
  isPickUp,
  keepPoints,
  mallOrderTypes,
  mallStatus,
  spendPoints,
  verifyTypes,
  type Delivery,
  type MallStatus,
} from '@/points/shared/mallStatus'
import { less, sum } from '../framework/amounts'
import { isYes } from '../framework/codes'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { daysFromNow, timeText } from '../framework/time'
import { pavilionOf } from './pavilions'
import type { Product } from './products'

declare module '../framework/records' {
  interface Db {
    orderProducts: OrderProduct[]
  }
}

export const itemOf = (product: Product, quantity: number) => {
  const { id: productId, productName, subtitle, productImages, cashPrice, pointsRequired } = product
  const price = { cashPrice, pointsRequired, isPointsExchange: product.isPointsExchange }
  return { productId, productName, subtitle, productCover: productImages, ...price, quantity }
}

type ProductItem = ReturnType<typeof itemOf>

const courierFee = 6

/** Points pay for all points goods and the freight, or for nothing. */
export function priceOf(items: ProductItem[], collectType: number, deduct: boolean, userPoints: number) {
  const cashOf = (goods: ProductItem[]) => sum(goods.map((item) => mul(item.cashPrice, item.quantity)))
  const pointsGoods = items.filter(({ isPointsExchange }) => isYes(isPointsExchange))
  const freight = collectType === collectTypes.express ? courierFee : 0
  const totalProductPoints = sum(pointsGoods.map((item) => item.pointsRequired * item.quantity))
  const totalPoints = pointsGoods.length ? totalProductPoints + freight * 100 : 0
  const due = sum([cashOf(items), freight])
  const withPoints = totalPoints > 0 && (!due || (deduct && userPoints >= totalPoints))
  const pointsDiscountAmount = withPoints ? sum([cashOf(pointsGoods), freight]) : 0
  return {
    totalProductAmount: cashOf(items),
    totalProductPoints,
    freight,
    totalPoints,
    pointsDiscountAmount,
    actualPoints: withPoints ? totalPoints : 0,
    actualAmount: less(due, pointsDiscountAmount),
    orderIsPointsExchange: withPoints ? spendPoints : keepPoints,
  }
}

type Later = 'payTime' | 'shipTime' | 'arrivalTime' | 'finishTime' | 'cancelReason'
type Parcel = 'consignee' | 'consigneeMobile' | 'address' | 'logisticsCompany' | 'trackingNo'

/** An order of the points mall. */
export interface OrderProduct extends ReturnType<typeof priceOf>, Partial<Record<Later | Parcel, string>> {
  id: string
  userId: string
  /** See `mallStatus`. */
  orderStatus: number
  /** See `collectTypes`. */
  collectType: number
  /** See `verifyTypes`. */
  orderVerifyType: number
  /** See `paidBy`, and `byPoints`. */
  paymentMethod?: number
  items: ProductItem[]
  warehouseCode: string
  mobile: string
  orderTime: string
}

export function recipientOf(db: Db, userId: string, addressId?: string) {
  const address = db.addresses.find((known) => known.id === addressId && known.userId === userId)
  return (
    address && { consignee: address.name, consigneeMobile: address.mobile, address: wholeAddress(address) }
  )
}

export const dispatched = (shipTime = timeText()) => ({
  orderStatus: mallStatus.sent,
  shipTime,
  logisticsCompany: '京东快递',
  trackingNo: `JDV${shipTime.replace(/\D/g, '').slice(2)}`,
})

/** The order as it is answered: it describes its first product, and has the covers of all. */
export function productOrderRow(db: Db, { userId: _userId, items, ...order }: OrderProduct) {
  return {
    ...items[0]!,
    ...order,
    orderType: isPickUp(order) ? mallOrderTypes.pickup : mallOrderTypes.sent,
    productCover: items.map(({ productCover }) => productCover).join(),
    warehouseName: pavilionOf(db, order.warehouseCode)?.warehouse ?? '',
  }
}

records('orderProducts', (db, random) => {
  const { userId, mobile } = db.users[0]!
  const goods = (...places: number[]) => places.map((place) => itemOf(db.products.at(place)!, 1))

  function order(age: number, state: MallStatus, delivery: Delivery, items: ProductItem[]): OrderProduct {
    const orderTime = daysFromNow(-age)
    const isPaid = state !== 'unpaid' && state !== 'cancelled'
    const isSent = delivery === 'express' && (state === 'sent' || state === 'done')
    const awaitsScan = delivery === 'pickup' && state === 'paid'
    const collectType = collectTypes[delivery]
    const price = priceOf(items, collectType, isPaid, Infinity)
    return {
      id: orderNumber(random),
      userId,
      mobile,
      items,
      orderTime,
      ...price,
      ...(delivery === 'express' && recipientOf(db, userId, 'AD1')),
      ...(isSent && dispatched(daysFromNow(1 - age))),
      ...(isPaid && { payTime: orderTime, paymentMethod: price.actualPoints ? byPoints : paidBy.balance }),
      ...(state === 'done' && { finishTime: daysFromNow(3 - age) }),
      ...(state === 'cancelled' && { cancelReason: '无法到店取货。' }),
      orderStatus: mallStatus[state],
      collectType,
      orderVerifyType: awaitsScan ? verifyTypes.awaitsScan : verifyTypes.none,
      warehouseCode: delivery === 'virtual' ? '' : '003',
    }
  }

  return [
    order(0.8, 'paid', 'pickup', [itemOf(db.products[0]!, 2)]),
    order(19, 'done', 'express', goods(1)),
    order(20, 'unpaid', 'express', goods(2)),
    order(21, 'sent', 'express', goods(3, 4, 5)),
    order(24, 'paid', 'virtual', goods(-1)),
    order(30, 'sendingFailed', 'express', goods(6)),
    order(36, 'cancelled', 'pickup', goods(7)),
  ]
})
