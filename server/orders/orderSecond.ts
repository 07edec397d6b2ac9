import { writeOffKinds } from '@/foundation/writeOff/writeOffCodes'
import { comesByCourier, isByScan, pickUp, takenThere } from '@/loans/shared/loanCodes'
import { isFound, isLent, loanItemStatus } from '@/loans/shared/loanOrderItem'
import { copyRefunded, isSecondIn, secondStatus, secondTabs } from '@/orders/shared/secondStatus'
import { inAfterSale, keyOfCode } from '@/orders/shared/studyOrder'
import { places } from '@/shell/pavilions/returnPlace'
import { less, sum } from '../framework/amounts'
import type { Db } from '../framework/records'
import { get, ownOrder, paged, post, refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'
import type { LocalServer } from '../index'
import { finishLoan } from '../loans/orderLoanCancel'
import { payOrder } from '../payment/pay'
import { copyOf, copyStatus, isHeld } from '../records/copies'
import { pavilionOf } from '../records/pavilions'
import { newestFirst, waybill } from '../records/purchases'
import { secondDue, secondItems, secondRow, usedPrice, type OrderSecond } from '../records/usedOrders'
import { boughtInStudies } from '../study/personalBookstoreOrder'
import { refund, releaseVouchers, walk } from './purchaseSteps'
import { answerSelfTake } from './selfTake'

answerSelfTake<OrderSecond>('/client/orderSecond', {
  orderType: writeOffKinds.usedBook,
  orders: (db) => db.orderSeconds,
  items: (db) => db.orderSecondItems,
  waits: secondStatus.toTake,
  taken: () => ({ status: secondStatus.done }),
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

/** The states of study orders are named like the tabs; an open after-sale has a tab of its own. */
function isUnder(tab: string, order: { status: number | string; afterSaleStatus?: number }) {
  if (!tab || tab === 'all') return true
  if (inAfterSale(order)) return tab === 'refund'
  return keyOfCode(order.status) === tab || isSecondIn(order, ...(secondTabs[tab] ?? []))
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
  const due = orders.filter((order) => isSecondIn(order, 'unpaid'))
  if (!orders.length) refuse('订单不存在')
  return due.length ? due : refuse(isSecondIn(orders[0]!, 'cancelled') ? '订单已取消' : '订单已支付')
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
      isOpen: () => orders.every((order) => isSecondIn(order, 'unpaid')),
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
  order.status = secondStatus.done
  const loan = db.orderLoans.find(({ id }) => id === order.orderLoanId)!
  const bought = secondItems(db, order).map(({ bookItemId }) => bookItemId)
  const lent = db.loanOrderItems.filter(({ loanOrderId }) => loanOrderId === loan.id)
  for (const item of lent.filter(({ bookItemId }) => bought.includes(bookItemId))) {
    item.status = loanItemStatus.leftOut
    const copy = copyOf(db, item.bookItemId)
    if (copy) copy.status = copyStatus.offShelf
  }
  if (!lent.some(isLent)) finishLoan(db, loan)
}

const readyToTake = { status: secondStatus.toTake, transDistributionType: pickUp.ready }

/** Readers take books from their lattices at once; for a counter or a courier the keeper gathers them first. */
function gather(db: Db, order: OrderSecond) {
  const atCounter = pavilionOf(db, order.warehouseCode)?.borrowPositionType === places.named
  const gathered = comesByCourier(order) || (atCounter && !isByScan(order))
  Object.assign(
    order,
    gathered ? { status: secondStatus.paid, transDistributionType: pickUp.onNotice } : readyToTake,
  )
}

/** The gathered books wait for their buyer, or for the courier. */
export function sendOn(server: LocalServer, order: OrderSecond) {
  if (takenThere(order)) return void Object.assign(order, readyToTake)
  order.status = secondStatus.matched
  walk(server, order, [
    () => ({ status: secondStatus.shipped, ...waybill(order.id) }),
    () => ({ status: secondStatus.done, sendTime: timeText() }),
  ])
}

/** Puts the copies back and gives back what the reader has put in. */
export function cancelSecond(db: Db, order: OrderSecond, reason: string) {
  const mayCancel = isSecondIn(order, 'unpaid', 'paid', 'toTake', 'notFound', 'partlyFound')
  if (!mayCancel) refuse('当前订单不可取消')
  refund(db, order, less(secondDue(order), order.cancelItemFee), 'usedBook')
  releaseVouchers(db, order, 'usedBook')
  // The books of a buy-out stay on loan.
  for (const { bookItemId } of order.orderLoanId ? [] : secondItems(db, order)) {
    const copy = copyOf(db, bookItemId)
    if (copy && isHeld(copy)) copy.status = copyStatus.onShelf
  }
  Object.assign(order, { status: secondStatus.cancelled, remark: reason })
}

post('/client/orderSecond/cancel', (call) =>
  cancelSecond(call.db, ownOrder(call.db.orderSeconds, call), call.fields.reason),
)

/** The reader goes on with those books of an order that were found. */
post('/client/orderSecond/cancelSomeBook', (call) => {
  const { db, server } = call
  const order = ownOrder(db.orderSeconds, call)
  if (!isSecondIn(order, 'partlyFound')) refuse('当前订单不可继续购买')
  const missing = secondItems(db, order).filter((item) => !isFound(item))
  for (const item of missing) item.status = copyRefunded
  const cancelItemFee = Math.min(secondDue(order), sum(missing.map((item) => usedPrice(db, item))))
  refund(db, order, cancelItemFee, 'usedBook')
  Object.assign(order, { amount: order.amount - missing.length, cancelItemFee })
  sendOn(server, order)
})
