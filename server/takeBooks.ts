// From an order that waits to be taken to its books in the reader's hands, or back on the shelf.
import { numadd } from '@/foundation/money'
import { onWriteOff } from './codes'
import type { Db } from './framework/records'
import { get, paged, post, refuse, type Call } from './framework/routes'
import { daysFromNow, timeText } from './framework/time'
import { announce } from './popMessages'
import { copyOf, type BookItem } from './records/copies'
import type { LoanOrderItem, OrderLoan } from './records/loans'
import { keeperOf, pavilionOf } from './records/pavilions'
import { titleOf } from './records/titles'
import type { OrderSecond } from './records/usedOrders'
import { financeOf } from './records/users'

interface Kind<Order extends OrderLoan | OrderSecond> {
  orders: (db: Db) => Order[]
  items: (db: Db) => LoanOrderItem[]
  waits: number
  /** What becomes of an order whose books have been taken. */
  taken: (order: Order) => Partial<Order>
  /** What it brings to the owners of its books. */
  thank?: (db: Db, copy: BookItem) => void
}

const loans: Kind<OrderLoan> = {
  orders: (db) => db.orderLoans,
  items: (db) => db.loanOrderItems,
  waits: 20,
  taken: ({ time }) => ({
    status: 4,
    startTime: timeText(),
    finishTime: timeText(),
    deadline: daysFromNow(time),
  }),
  // A bean for each yuan that the book costs new.
  thank(db, { shareUserId: userId, categoryId }) {
    const { categoryName: bookTitle, fixedPrice } = titleOf(db, categoryId)!
    const reward = Math.round(fixedPrice)
    financeOf(db, userId).shareBean += reward
    announce(db, { userId }, 7, { orderType: '6', bookTitle, reward })
  },
}

const purchases: Kind<OrderSecond> = {
  orders: (db) => db.orderSeconds,
  items: (db) => db.orderSecondItems,
  waits: 8,
  taken: () => ({ status: 7 }),
}

function ownOrder<Order extends OrderLoan | OrderSecond>(kind: Kind<Order>, { db, user, fields }: Call) {
  return (
    kind.orders(db).find(({ id, userId }) => id === fields.orderId && userId === user.userId) ??
    refuse('订单不存在')
  )
}

const itemsOf = (db: Db, kind: Pick<Kind<never>, 'items'>, orderId: string) =>
  kind.items(db).filter(({ loanOrderId }) => loanOrderId === orderId)

/**
 * Whether the keeper of a pavilion that gives out books has scanned the reader's code. Who scanned a copy at its
 * shelf has it in hand already, and shows the code on the way out.
 */
function isWrittenOff(
  db: Db,
  { warehouseCode, warehouseItemType, orderVerifyType }: OrderLoan | OrderSecond,
) {
  return (
    pavilionOf(db, warehouseCode)?.orderFetchType !== 2 || warehouseItemType === 3 || orderVerifyType === 3
  )
}

function answer<Order extends OrderLoan | OrderSecond>(path: string, kind: Kind<Order>) {
  get(`${path}/items`, (call) => itemsOf(call.db, kind, ownOrder(kind, call).id))

  post(`${path}/userConfirmOrderSelfTakeFinish`, (call) => {
    const order = ownOrder(kind, call)
    if (order.status !== kind.waits) refuse('当前订单不可取书')
    if (!isWrittenOff(call.db, order)) refuse('请先让书阁管理员扫码确认')
    Object.assign(order, kind.taken(order))
    for (const { bookItemId } of itemsOf(call.db, kind, order.id)) {
      const copy = copyOf(call.db, bookItemId)
      if (copy && copy.shareUserId !== order.userId) kind.thank?.(call.db, copy)
    }
  })
}

answer('/client/orderLoan', loans)
answer('/client/orderSecond', purchases)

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
  const order = ownOrder(purchases, call)
  if (![1, 2, 8, 10, 11].includes(order.status)) refuse('当前订单不可取消')
  if (order.payTime && order.payMethod === 2) {
    const finance = financeOf(db, user.userId)
    finance.remaining = Number(numadd(finance.remaining, order.orderFee))
  }
  for (const { bookItemId } of itemsOf(db, purchases, order.id)) {
    const copy = copyOf(db, bookItemId)
    if (copy?.status === 2) copy.status = 1
  }
  Object.assign(order, { status: 9, remark: fields.reason })
})

for (const [orderType, kind] of [
  [1, loans],
  [2, purchases],
] as const) {
  onWriteOff(orderType, (db, keeper, orderId, data) => {
    const order = kind.orders(db).find(({ id }) => id === orderId) ?? refuse('订单不存在')
    keeperOf(db, keeper, String(data.returnWarehouseCode || order.warehouseCode))
    if (Number(data.orderFetchType) === 1) order.orderVerifyType = 3
  })
}
