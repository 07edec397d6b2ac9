import { less, sum } from '../framework/amounts'
import type { Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import type { LocalServer } from '../index'
import { finishLoan } from '../loans/orderLoanCancel'
import { payOrder } from '../payment/pay'
import { copyOf } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { newestFirst, waybill } from '../records/purchases'
import { secondDue, secondItems, secondRow, usedPrice, type OrderSecond } from '../records/usedOrders'
import { boughtInStudies } from '../study/personalBookstoreOrder'
import { refund, releaseVouchers, walk } from './purchaseSteps'
import { answerSelfTake } from './selfTake'

answerSelfTake<OrderSecond>('/client/orderSecond', {
  orderType: 2,
  orders: (db) => db.orderSeconds,
  items: (db) => db.orderSecondItems,
  waits: 8,
  taken: () => ({ status: 7 }),
})

/** The reader's orders; with `orderId` or `orderGroupId` only those. */
function ownSeconds({ db, user, fields: { orderId, orderGroupId } }: Call) {
  return db.orderSeconds.filter(
    (order) =>
      order.userId === user.userId &&
      (!orderId || order.id === orderId) &&
      (!orderGroupId || order.orderGroupId === orderGroupId),
  )
}

/** The states of used orders and of study orders under each tab; an open after-sale has a tab of its own. */
const tabs: Record<string, (number | string)[]> = {
  pay: [1, 'P0'],
  ship: [2, 3, 4, 10, 11, 'P1', 'P2'],
  receive: [5, 6, 'P3'],
  selftake: [8, 'P4'],
  done: [7, 'P5', 'P6'],
  closed: [9, 'P7'],
}

function isUnder(
  tab: string,
  { status, afterSaleStatus }: { status: number | string; afterSaleStatus?: number },
) {
  if (!tab || tab === 'all') return true
  return afterSaleStatus === 1 ? tab === 'refund' : !!tabs[tab]?.includes(status)
}

/** Under a `tab`, the reader's orders in personal studies come with them. */
get('/client/orderSecond/query', (call) => {
  const { db, user, fields } = call
  const used = ownSeconds(call).map((order) => secondRow(db, order))
  const all = [...used, ...(fields.tab ? boughtInStudies(db, user.userId) : [])]
  return paged(newestFirst(all.filter((order) => isUnder(fields.tab, order))), fields)
})

get('/client/orderSecond/detail', (call) => {
  const study = boughtInStudies(call.db, call.user.userId).find(({ id }) => id === call.fields.orderId)
  return study ?? secondRow(call.db, ownOrder(call.db.orderSeconds, call))
})

function unpaid(orders: OrderSecond[]) {
  const due = orders.filter(({ status }) => status === 1)
  if (!orders.length) refuse('订单不存在')
  return due.length ? due : refuse(orders[0]!.status === 9 ? '订单已取消' : '订单已支付')
}

post('/client/orderSecond/feeCalculateByOrder', (call) => {
  const [order] = unpaid([ownOrder(call.db.orderSeconds, call)])
  return { totalPay: secondDue(order!) }
})

for (const [path, buyOut] of [
  ['payOrder', false],
  ['orderLoanSecondBuyPay', true],
] as const)
  post(`/client/orderSecond/${path}`, (call) => {
    const { server, fields } = call
    const named = fields.orderId || fields.orderGroupId ? ownSeconds(call) : []
    const orders = unpaid(named.filter(({ orderLoanId }) => !!orderLoanId === buyOut))
    return payOrder(call, {
      subject: buyOut ? '买下图书' : '购买二手书',
      about: { kind: 'usedBook', orderId: orders[0]!.id },
      payMethod: fields.payMethod,
      amount: sum(orders.map(secondDue)),
      isOpen: () => orders.every(({ status }) => status === 1),
      onPaid() {
        for (const order of orders) {
          Object.assign(order, { payMethod: Number(fields.payMethod), payTime: timeText() })
          if (buyOut) keepBooks(server.db, order)
          else gather(server.db, order)
        }
      },
    })
  })

/** The bought books leave their loan, which ends with its last book. */
function keepBooks(db: Db, order: OrderSecond) {
  order.status = 7
  const loan = db.orderLoans.find(({ id }) => id === order.orderLoanId)!
  const bought = secondItems(db, order).map(({ bookItemId }) => bookItemId)
  const lent = db.loanOrderItems.filter(({ loanOrderId }) => loanOrderId === loan.id)
  for (const item of lent.filter(({ bookItemId }) => bought.includes(bookItemId))) {
    item.status = 6
    const copy = copyOf(db, item.bookItemId)
    if (copy) copy.status = 3
  }
  if (lent.every(({ status }) => Number(status) === 6)) finishLoan(db, loan)
}

/** Readers take books from their lattices at once; for a counter or a courier the keeper gathers them first. */
function gather(db: Db, order: OrderSecond) {
  const atCounter =
    pavilionOf(db, order.warehouseCode)?.borrowPositionType === 2 && order.warehouseItemType !== 3
  if (order.collectType === 1 && !atCounter)
    return void Object.assign(order, { status: 8, transDistributionType: 2 })
  Object.assign(order, { status: 2, transDistributionType: 1 })
}

/** The gathered books wait for their buyer, or for the courier. */
export function sendOn(server: LocalServer, order: OrderSecond) {
  if (order.collectType === 1) return void Object.assign(order, { status: 8, transDistributionType: 2 })
  order.status = 4
  walk(server, order, [
    () => ({ status: 5, ...waybill(order.id) }),
    () => ({ status: 7, sendTime: timeText() }),
  ])
}

/** Puts the copies back and gives back what the reader has put in. */
export function cancelSecond(db: Db, order: OrderSecond, reason: string) {
  if (![1, 2, 8, 10, 11].includes(order.status)) refuse('当前订单不可取消')
  refund(db, order, less(secondDue(order), order.cancelItemFee), 'usedBook')
  releaseVouchers(db, order, 3)
  // The books of a buy-out stay on loan.
  for (const { bookItemId } of order.orderLoanId ? [] : secondItems(db, order)) {
    const copy = copyOf(db, bookItemId)
    if (copy?.status === 2) copy.status = 1
  }
  Object.assign(order, { status: 9, remark: reason })
}

post('/client/orderSecond/cancel', (call) =>
  cancelSecond(call.db, ownOrder(call.db.orderSeconds, call), call.fields.reason),
)

/** The reader goes on with those books of an order that were found. */
post('/client/orderSecond/cancelSomeBook', (call) => {
  const { db, server } = call
  const order = ownOrder(db.orderSeconds, call)
  if (order.status !== 11) refuse('当前订单不可继续购买')
  const missing = secondItems(db, order).filter(({ matchStatus }) => matchStatus !== 1)
  for (const item of missing) item.status = 5
  const cancelItemFee = Math.min(secondDue(order), sum(missing.map((item) => usedPrice(db, item))))
  refund(db, order, cancelItemFee, 'usedBook')
  Object.assign(order, { amount: order.amount - missing.length, cancelItemFee })
  sendOn(server, order)
})
