import { paidBy } from '@/foundation/pay/payMethods'
import { inAfterSale, isStudyOrderIn, studySource, type StudyStatus } from '@/orders/shared/studyOrder'
import type { Db } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { timeOf } from '../framework/time'
import { pay } from '../payment/pay'
import { newestFirst } from '../records/purchases'
import { refundCancelledOrder } from './afterSales'
import { publicView, studyById } from './studies'
import { boughtOrder, cancelOrder, completeOrder, markPaid, soldOrder, type StudyOrder } from './studyOrders'

/** A buyer's orders as they come among the used orders. */
export const boughtInStudies = (db: Db, userId: string) =>
  db.studyOrders
    .filter(({ buyerUserId }) => buyerUserId === userId)
    .map((order) => ({ ...order, orderSource: studySource }))

for (const [path, payMethod] of [
  ['balancePay', paidBy.balance],
  ['pay', paidBy.wechat],
] as const)
  post(`/client/personalBookstore/order/${path}`, (call) => {
    const order = boughtOrder(call)
    if (isStudyOrderIn(order, 'unpaid') && timeOf(order.payExpireTime) <= Date.now()) refuse('订单支付已超时')
    return pay(call, {
      subject: order.bookstoreName,
      about: { kind: 'usedBook', orderId: order.id },
      payMethod,
      amount: order.payAmount,
      isOpen: () => isStudyOrderIn(order, 'unpaid'),
      onPaid: () => markPaid(call.db, order, payMethod),
    })
  })

post('/client/personalBookstore/order/cancel', (call) => {
  const { db, fields } = call
  const order = boughtOrder(call)
  if (!isStudyOrderIn(order, 'unpaid', 'paid', 'pickupBooked', 'toTake')) refuse('当前订单不可取消')
  const isPaid = !isStudyOrderIn(order, 'unpaid')
  cancelOrder(db, order, fields.reasonCode, fields.reason)
  if (isPaid) return refundCancelledOrder(db, order, fields.reasonCode)
})

post('/client/personalBookstore/order/receive', (call) => {
  const order = boughtOrder(call)
  if (!isStudyOrderIn(order, 'sent')) refuse('当前订单不可确认收货')
  completeOrder(call, order)
})

post('/client/personalBookstore/order/verifyPickup', (call) => {
  const order = soldOrder(call)
  if (!isStudyOrderIn(order, 'toTake')) refuse('当前订单不可核销')
  if (call.fields.pickupCode !== order.pickupCode) refuse('取货码不正确')
  completeOrder(call, order)
})

/** The seller learns the pick-up code only from the buyer. */
const seenBy = (userId: string, order: StudyOrder) =>
  isStudyOrderIn(order, 'toTake') && userId !== order.buyerUserId
    ? { ...order, pickupCode: undefined }
    : order

get('/client/personalBookstore/order/detail', ({ db, user: { userId }, fields }) => {
  const order =
    db.studyOrders.find(
      ({ id, buyerUserId, sellerUserId }) =>
        id === fields.orderId && [buyerUserId, sellerUserId].includes(userId),
    ) ?? refuse('订单不存在')
  const study = studyById(db, order.bookstoreId)!
  const knowsAddress = order.payTime || userId === order.sellerUserId
  return { order: seenBy(userId, order), bookstore: knowsAddress ? study : publicView(db, study) }
})

const tabStates: Record<string, StudyStatus[]> = {
  pay: ['unpaid'],
  ship: ['paid'],
  express: ['pickupBooked', 'sent'],
  selftake: ['toTake'],
  done: ['received', 'reviewed'],
  closed: ['closed'],
}

function isOnTab(order: StudyOrder, tab: string) {
  if (tab === 'refund') return inAfterSale(order)
  const states = tabStates[tab]
  return !states || isStudyOrderIn(order, ...states)
}

get('/client/personalBookstore/order/list', ({ db, user: { userId }, fields }) => {
  const party = fields.seller === 'true' ? 'sellerUserId' : 'buyerUserId'
  const orders = db.studyOrders.filter((order) => order[party] === userId && isOnTab(order, fields.tab))
  return paged(
    newestFirst(orders).map((order) => seenBy(userId, order)),
    fields,
  )
})
