import { mul } from '@/foundation/money'
import { wholeAddress } from '@/foundation/place/addressRules'
import { less, sum } from '../framework/amounts'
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
  const pointsGoods = items.filter(({ isPointsExchange }) => isPointsExchange === 1)
  const freight = collectType === 2 ? courierFee : 0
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
    orderIsPointsExchange: withPoints ? '1' : '2',
  }
}

type Later = 'payTime' | 'shipTime' | 'arrivalTime' | 'finishTime' | 'cancelReason'
type Parcel = 'consignee' | 'consigneeMobile' | 'address' | 'logisticsCompany' | 'trackingNo'

/** An order of the points mall. */
export interface OrderProduct extends ReturnType<typeof priceOf>, Partial<Record<Later | Parcel, string>> {
  id: string
  userId: string
  /** 0 unpaid, 1 to be sent or collected, 2 on its way, 3 done, 4 cancelled, 5 could not be sent */
  orderStatus: number
  /** 1 collected at a pavilion, 2 sent, 3 virtual */
  collectType: number
  /** 2 waits for the keeper's scan, 3 scanned */
  orderVerifyType: number
  /** 1 WeChat, 2 balance, 3 points */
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
  orderStatus: 2,
  shipTime,
  logisticsCompany: '京东快递',
  trackingNo: `JDV${shipTime.replace(/\D/g, '').slice(2)}`,
})

/** The order as it is answered: it describes its first product, and has the covers of all. */
export function productOrderRow(db: Db, { userId: _userId, items, ...order }: OrderProduct) {
  return {
    ...items[0]!,
    ...order,
    orderType: order.collectType === 1 ? 4 : 10,
    productCover: items.map(({ productCover }) => productCover).join(),
    warehouseName: pavilionOf(db, order.warehouseCode)?.warehouse ?? '',
  }
}

records('orderProducts', (db, random) => {
  const { userId, mobile } = db.users[0]!
  const goods = (...places: number[]) => places.map((place) => itemOf(db.products.at(place)!, 1))

  function order(age: number, orderStatus: number, collectType: number, items: ProductItem[]): OrderProduct {
    const orderTime = daysFromNow(-age)
    const isPaid = orderStatus !== 0 && orderStatus !== 4
    const price = priceOf(items, collectType, isPaid, Infinity)
    return {
      id: orderNumber(random),
      userId,
      mobile,
      items,
      orderTime,
      ...price,
      ...(collectType === 2 && recipientOf(db, userId, 'AD1')),
      ...(collectType === 2 && [2, 3].includes(orderStatus) && dispatched(daysFromNow(1 - age))),
      ...(isPaid && { payTime: orderTime, paymentMethod: price.actualPoints ? 3 : 2 }),
      ...(orderStatus === 3 && { finishTime: daysFromNow(3 - age) }),
      ...(orderStatus === 4 && { cancelReason: '无法到店取货。' }),
      orderStatus,
      collectType,
      orderVerifyType: collectType === 1 && orderStatus === 1 ? 2 : 1,
      warehouseCode: collectType === 3 ? '' : '003',
    }
  }

  return [
    order(0.8, 1, 1, [itemOf(db.products[0]!, 2)]),
    order(19, 3, 2, goods(1)),
    order(20, 0, 2, goods(2)),
    order(21, 2, 2, goods(3, 4, 5)),
    order(24, 1, 3, goods(-1)),
    order(30, 5, 2, goods(6)),
    order(36, 4, 1, goods(7)),
  ]
})
