import { getData, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { awaitsPickUp, readOrder, type OrderProduct } from '../shared/orderProduct'

/** A page of the user's orders. A full page is the only sign that another may follow. */
export async function queryOrders(fields: object) {
  const reply = await getData<Rows<object> | object[]>('/client/orderProduct/query', fields)
  return { ...reply, data: { list: rowsIn(reply.data).map(readOrder) } }
}

const isOnItsWay = ({ orderStatus, collectType }: OrderProduct) => orderStatus === '2' && collectType === '2'

/** The one action of a row in the points order list. */
export function orderActionButton(order: OrderProduct) {
  if (order.orderStatus === '0') return '支付'
  if (awaitsPickUp(order)) return '去核销'
  if (isOnItsWay(order)) return '查看物流'
  if (order.orderStatus === '3' || order.orderStatus === '4') return '再次兑换'
}

/** The actions of a row in the purchase list, all of which the order's page carries out. */
export function purchaseOrderButtons(order: OrderProduct) {
  const { orderStatus, collectType, orderVerifyType } = order
  if (orderStatus === '0') return ['取消订单', '支付']
  if (awaitsPickUp(order)) return ['取消订单', '去核销']
  if (orderStatus === '1' && (collectType !== '1' || orderVerifyType === '1')) return ['取消订单']
  return isOnItsWay(order) ? ['确认收货'] : []
}
