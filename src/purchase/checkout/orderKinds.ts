import type { PayKind } from '@/foundation/pay/payments'
import type { Bill } from '@/foundation/pay/usePayment'
import { post, type Reply } from '@/foundation/request'
import { newBill } from '@/orders/shared/orderNew'
import { isSecondIn, secondBill, secondStatus, type OrderSecond } from '@/orders/shared/orderSecond'
import { orderOfGroup, ordersOfGroup, type MadeOrder } from '@/payment/lostOrder'
import type { PageAddress } from '@/runtime/pages'
import type { PurchaseFee } from './purchaseFee'

/** How a kind of purchase is priced, ordered and paid. */
export interface OrderKind {
  feePath: string
  addPath: string
  pay: PayKind
  bill: (order: MadeOrder) => Pick<Bill, 'key' | 'order' | 'state'>
  /** Reads what an order itself costs, where a request tells. */
  ownFee?: (orderId: string) => Promise<Reply<PurchaseFee>>
  /** The field of the fee that tells what the books cost. */
  bookFee: 'orderFee' | 'realPrice'
  /** Whose coupons are counted, and how the coupon picker is told so. */
  coupons: 'secondOrder' | 'newOrder'
  booktype: 1 | 2
  /** The server parameter of the free-freight multiple. */
  freeTransRate: string
  list: { name: string; page: PageAddress }
}

export const usedOrders: OrderKind = {
  feePath: '/client/orderSecond/addFeeCalculate',
  addPath: '/client/orderSecond/add',
  pay: 'payremainingSecond',
  bookFee: 'orderFee',
  bill: (order) => ({
    ...secondBill(order.orderId),
    order,
    ...(order.orderNum > 1 && { state: () => groupState(order.orderId) }),
  }),
  ownFee: (orderId) => post('/client/orderSecond/feeCalculateByOrder', { orderId }),
  coupons: 'secondOrder',
  booktype: 2,
  freeTransRate: 'shbOrderFreeTransRate',
  list: { name: '二手订单', page: '/pagesmy/pages/other/attention' },
}

export const newBookOrders: OrderKind = {
  feePath: '/client/orderNew/addFeeCalculate',
  addPath: '/client/orderNew/add',
  pay: 'payremainingNew',
  bookFee: 'realPrice',
  bill: ({ orderId }) => newBill(orderId),
  coupons: 'newOrder',
  booktype: 1,
  freeTransRate: 'nbNewOrderFreeTransRate',
  list: { name: '新书订单', page: '/pagesmy/pages/other/borrowedListNew' },
}

export const groupOrders: OrderKind = {
  ...newBookOrders,
  list: { name: '团购订单', page: '/pagesmy/pages/other/borrowedListGroup' },
}

/** How the orders of several pavilions stand. */
async function groupState(orderGroupId: string) {
  const ended = [secondStatus.cancelled]
  const rows = await ordersOfGroup<OrderSecond>('/client/orderSecond', orderGroupId, ended, 'wutip')
  const order = orderOfGroup(rows, ended)
  if (order?.status == null) return undefined
  return isSecondIn(order, 'cancelled') ? 'gone' : isSecondIn(order, 'unpaid') ? 'due' : 'paid'
}
