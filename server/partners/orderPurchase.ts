/*
 * Stores bulk purchase orders and plays the seller's side of them. An order starts as `toConfirm`;
 * unless the buyer cancels it within 60 seconds, timers move it to `underway` and 30 seconds later
 * to `done`. Lists and details reach only the caller's orders, and a few seeded ones show
 * different states from the start.
 */
import type { OrderPurchase } from '@/partners/procurement/orderPurchase'
import { isPurchaseIn, purchaseKinds, purchaseStatus } from '@/partners/procurement/purchaseCodes'
import { newId } from '../framework/ids'
import { records } from '../framework/records'
import { get, ownOrder, paged, post, refuse } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'

type Purchase = OrderPurchase & { id: string; userId: string; reason?: string }

declare module '../framework/records' {
  interface Db {
    orderPurchases: Purchase[]
  }
}

// Requests say the kind as text, these records as a number.
const recommendedList = Number(purchaseKinds.recommendedList)
const anyBooks = Number(purchaseKinds.anyBooks)

const past: Omit<OrderPurchase, 'id'>[] = [
  {
    status: purchaseStatus.toConfirm,
    purchaseType: anyBooks,
    purchaseNum: '300',
    procureDesc: '以文学和历史类为主，用于职工书屋。',
  },
  {
    status: purchaseStatus.underway,
    purchaseType: recommendedList,
    purchaseBookList: '1',
    purchaseNum: '12',
  },
  {
    status: purchaseStatus.done,
    purchaseType: anyBooks,
    purchaseNum: '80',
    orderFinishTime: daysFromNow(-20),
  },
  { status: purchaseStatus.cancelled, purchaseType: anyBooks },
]

// Seeded orders lie 15 days apart, newest first: the third was placed 30 days ago and finished 20
// days ago. `order` is spread last, so its own fields would override the shared ones.
records('orderPurchases', () =>
  past.map((order, index) => ({
    id: `OP${index + 1}`,
    userId: 'U1001',
    buyerName: '齐鲁软件园工会',
    contactPerson: '林间',
    contactPhone: '13800000001',
    orderTime: daysFromNow(-index * 15),
    ...order,
  })),
)

get('/client/orderPurchase/query', ({ db, user, fields }) =>
  paged(
    db.orderPurchases.filter(({ userId }) => userId === user.userId),
    fields,
  ),
)

get('/client/orderPurchase/detail', (call) => ownOrder(call.db.orderPurchases, call))

post<OrderPurchase>('/client/orderPurchase/add', ({ db, user, body, fields, server }) => {
  if (!fields.buyerName || !fields.contactPerson || !fields.contactPhone) refuse('采购信息不完整')
  // Only a purchase by the buyer's own list needs a file, and that file must have been uploaded
  // before.
  if (fields.purchaseType === purchaseKinds.ownList && !db.uploads.has(fields.purchaseFileId))
    refuse('附件不存在')
  // The server's fields follow the body, so a client can't choose the id, the owner or the
  // starting status.
  const order: Purchase = {
    ...body,
    id: newId('OP'),
    userId: user.userId,
    status: purchaseStatus.toConfirm,
    orderTime: timeText(),
  }
  db.orderPurchases.unshift(order)
  server.timers.after(60, () => {
    // Cancelling doesn't stop the timer, so the state is asked again here; otherwise a cancelled
    // order would come back to life.
    if (!isPurchaseIn(order, 'toConfirm')) return
    order.status = purchaseStatus.underway
    // No second check is needed: cancelling is refused once the order has left `toConfirm`.
    server.timers.after(30, () =>
      Object.assign(order, { status: purchaseStatus.done, orderFinishTime: timeText() }),
    )
  })
})

post('/client/orderPurchase/cancel', (call) => {
  const order = ownOrder(call.db.orderPurchases, call)
  if (!isPurchaseIn(order, 'toConfirm')) refuse('当前状态不能取消')
  Object.assign(order, { status: purchaseStatus.cancelled, reason: call.fields.reason })
})
