import { get, ownOrder, paged, post, refuse } from '../framework/routes'
import { copyOf } from '../records/copies'
import type { OrderSecond } from '../records/usedOrders'
import { addToBalance } from '../wallet/ledger'
import { answerSelfTake, itemsOf, type Kind } from './selfTake'

const purchases: Kind<OrderSecond> = {
  orderType: 2,
  orders: (db) => db.orderSeconds,
  items: (db) => db.orderSecondItems,
  waits: 8,
  taken: () => ({ status: 7 }),
}

answerSelfTake('/client/orderSecond', purchases)

/** A reader's purchases, newest first; with `orderId` or `orderGroupId` only those orders. */
get('/client/orderSecond/query', ({ db, user, fields }) => {
  const { orderId, orderGroupId } = fields
  const found = db.orderSeconds.filter(
    (order) =>
      order.userId === user.userId &&
      (!orderId || order.id === orderId) &&
      (!orderGroupId || order.orderGroupId === orderGroupId),
  )
  return paged(
    found.toSorted((one, other) => other.orderTime.localeCompare(one.orderTime)),
    fields,
  )
})

post('/client/orderSecond/cancel', (call) => {
  const { db, user, fields } = call
  const order = ownOrder(db.orderSeconds, call)
  if (![1, 2, 8, 10, 11].includes(order.status)) refuse('当前订单不可取消')
  if (order.payTime && order.payMethod === 2) addToBalance(db, user.userId, order.orderFee)
  for (const { bookItemId } of itemsOf(db, purchases, order.id)) {
    const copy = copyOf(db, bookItemId)
    if (copy?.status === 2) copy.status = 1
  }
  Object.assign(order, { status: 9, remark: fields.reason })
})
