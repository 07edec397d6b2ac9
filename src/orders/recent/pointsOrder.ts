import type { Sparse } from '@/foundation/records/sparse'
import {
  awaitsPickUp,
  dateOf,
  deliveryOf,
  isOrderIn,
  orderAddress,
  orderStatusText,
  orderStatusTone,
  readOrder,
} from '@/points/shared/orderProduct'
import type { LatelyOrder } from '../shared/latelyOrder'

export type PointsRow = LatelyOrder & Sparse<{ orderProduct: object }>

/** What the row of a points order shows, and where it leads. */
export function pointsOrderRow(row: PointsRow) {
  const order = readOrder(row.orderProduct)
  const id = order.id || row.id || ''
  return {
    id,
    statusText: orderStatusText(order),
    tone: orderStatusTone(order),
    cover: order.cover,
    quantity: order.quantity,
    orderTime: dateOf(order.orderTime),
    button: isOrderIn(order, 'unpaid') ? '支付' : awaitsPickUp(order) ? '去核销' : undefined,
    address: orderAddress(deliveryOf(order.collectType) ?? 'express', id),
  }
}
