import type { Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { timeOf, timeText } from '../framework/time'
import { pay } from '../payment/pay'
import { refundToBalance } from '../wallet/ledger'
import { settleLater } from './personalBookstoreSettlement'

/** A buyer's orders as they come among the used orders. */
export const boughtInStudies = (db: Db, userId: string) =>
  db.studyOrders
    .filter(({ buyerUserId }) => buyerUserId === userId)
    .map((order) => ({ ...order, orderSource: '2' }))

const boughtOrder = ({ db, user, fields }: Call) =>
  db.studyOrders.find(({ id, buyerUserId }) => id === fields.orderId && buyerUserId === user.userId) ??
  refuse('订单不存在')

for (const [path, payMethod] of [
  ['balancePay', 2],
  ['pay', 1],
] as const)
  post(`/client/personalBookstore/order/${path}`, (call) => {
    const order = boughtOrder(call)
    if (order.status === 'P0' && timeOf(order.payExpireTime) <= Date.now()) refuse('订单支付已超时')
    return pay(call, {
      subject: order.bookstoreName,
      about: { kind: 'usedBook', orderId: order.id },
      payMethod,
      amount: order.payAmount,
      isOpen: () => order.status === 'P0',
      onPaid() {
        const next =
          order.collectType === 2 ? { status: 'P4', pickupCode: order.id.slice(-4) } : { status: 'P1' }
        Object.assign(order, { ...next, payMethod, payTime: timeText() })
      },
    })
  })

post('/client/personalBookstore/order/cancel', (call) => {
  const { db, fields } = call
  const order = boughtOrder(call)
  if (!['P0', 'P1', 'P2', 'P4'].includes(order.status)) refuse('当前订单不可取消')
  if (order.payMethod === 2)
    refundToBalance(db, order.buyerUserId, order.payAmount, { kind: 'usedBook', orderId: order.id })
  Object.assign(order, { status: 'P7', closeReasonCode: fields.reasonCode, closeReason: fields.reason })
})

post('/client/personalBookstore/order/receive', (call) => {
  const order = boughtOrder(call)
  if (order.status !== 'P3') refuse('当前订单不可确认收货')
  Object.assign(order, { status: 'P5', receiveTime: timeText(), orderFinishTime: timeText() })
  settleLater(call, order)
})

get('/client/personalBookstore/afterSale/list', ({ db, user, fields }) => {
  const party = fields.seller === 'true' ? 'sellerUserId' : 'buyerUserId'
  const own = db.studyOrders.filter(
    (order) => order[party] === user.userId && (!fields.orderId || order.id === fields.orderId),
  )
  return paged(
    db.studyAfterSales.filter(({ orderId }) => own.some(({ id }) => id === orderId)),
    fields,
  )
})

get('/client/personalBookstore/order/detail', ({ db, user, fields }) => {
  const order =
    db.studyOrders.find(
      ({ id, buyerUserId, sellerUserId }) =>
        id === fields.orderId && [buyerUserId, sellerUserId].includes(user.userId),
    ) ?? refuse('订单不存在')
  return { order, bookstore: db.personalBookstores.find(({ id }) => id === order.bookstoreId) }
})

get('/client/personalBookstore/order/list', ({ db, user, fields }) => {
  const party = fields.seller === 'true' ? 'sellerUserId' : 'buyerUserId'
  return paged(
    db.studyOrders.filter((order) => order[party] === user.userId),
    fields,
  )
})
