// The after-sale record and every step that changes its state. The cases at the start are in records/afterSales.ts.
import { paidBy } from '@/foundation/pay/payMethods'
import { afterSaleOpen, isSelfPickup } from '@/orders/shared/studyOrder'
import type { StudyNotification } from '@/study/common/studyNotification'
import {
  compensationStatus,
  differenceStatus,
  freightRefundDeduction,
  isDifferenceDue,
  isFreightAdvanced,
  isPrepaymentIn,
  isRefundOnly,
  isReturnBy,
  isSaleIn,
  payers,
  prepayStatus,
  refundStatus,
  refundTypes,
  returnCodeStatus,
  returnMethods,
  saleStatus,
  sellerResults,
  type FreightPayer,
  type SaleStatus,
  type StudyAfterSale,
} from '@/study/orders/afterSaleRules'
import { less, sum } from '../framework/amounts'
import { newId, orderNumber } from '../framework/ids'
import type { Db } from '../framework/records'
import type { Call } from '../framework/routes'
import { daysFromNow, timeText } from '../framework/time'
import { balanceOf, refundToBalance, takeFromBalance } from '../wallet/ledger'
import { studyById } from './studies'
import { closeOrder, type StudyOrder } from './studyOrders'

declare module '../framework/records' {
  interface Db {
    /** Oldest first. */
    studyAfterSales: AfterSale[]
  }
}

export type AfterSale = StudyAfterSale & {
  id: string
  orderId: string
  buyerUserId: string
  sellerUserId: string
  afterSaleStatus: number
  createTime: string
}

/**
 * Taken by the steps that set a timer, directly or through another step; the others get `db`
 * alone.
 */
type Clock = Pick<Call, 'db' | 'server'>

/** Days that the seller has to decide, the buyer to return the goods, and the seller to confirm them. */
const allowedDays = { decision: 2, return: 7, receipt: 7 }
/**
 * In seconds, as `later` expects.
 */
const day = 24 * 60 * 60
/** Seconds that the courier and the bank take. */
const pace = { collection: 6, delivery: 8, refund: 2 }

/**
 * The order of an after-sale has to stay in the records, because callers use the result without a
 * check.
 */
export const orderOf = (db: Db, { orderId }: AfterSale) => db.studyOrders.find(({ id }) => id === orderId)!
export const afterSalesOf = (db: Db, { id }: StudyOrder) =>
  db.studyAfterSales.filter(({ orderId }) => orderId === id)
/**
 * Defined by the finished states, so a state added to the rules counts as open until it is named
 * here.
 */
export const isOpen = (sale: Partial<AfterSale>) => !isSaleIn(sale, 'rejected', 'success', 'closed')
export const aboutSale = ({ orderId }: AfterSale) => ({ kind: 'usedBook', orderId }) as const
/**
 * While no payer is set, the buyer counts as the payer.
 */
export const freightPayerId = (sale: AfterSale) =>
  sale.returnFreightPayer === payers.seller ? sale.sellerUserId : sale.buyerUserId

/**
 * `given` comes last and replaces any default, the summed `applyRefundAmount` included. Goods of
 * 30 and freight of 5 give 35. Without a given item the after-sale is for the first line, so the
 * order needs at least one. The caller has to store the record.
 */
export function newAfterSale(order: StudyOrder, given: Partial<AfterSale>): AfterSale {
  const createTime = given.createTime ?? timeText()
  return {
    id: `SH${orderNumber()}`,
    orderId: order.id,
    orderItemId: order.items[0]!.id,
    buyerUserId: order.buyerUserId,
    sellerUserId: order.sellerUserId,
    afterSaleStatus: saleStatus.pending,
    refundType: refundTypes.refundOnly,
    refundQuantity: 1,
    freightRefundAmount: 0,
    applyRefundAmount: sum([given.goodsRefundAmount ?? 0, given.freightRefundAmount ?? 0]),
    evidenceImageIds: '[]',
    createTime,
    applyTime: createTime,
    ...given,
  }
}

/** What is left of an order line after its refunds. */
export function leftOf(db: Db, order: StudyOrder, item: StudyOrder['items'][number]) {
  // An after-sale that is still open takes nothing off: a line of 50 with 20 refunded and 30
  // pending has 30 left.
  const refunds = afterSalesOf(db, order).filter(
    (sale) => isSaleIn(sale, 'success') && sale.orderItemId === item.id,
  )
  return less(item.totalAmount, ...refunds.map(({ goodsRefundAmount }) => goodsRefundAmount))
}

/** Shows on the order that an after-sale is open, and the return freight that is owed. */
function markOrder(db: Db, order: StudyOrder) {
  // Worked out anew from all after-sales of the order, so finishing one keeps the mark while
  // another is open. `Object.assign` also writes undefined, which clears a mark that no longer
  // holds.
  const sales = afterSalesOf(db, order)
  const owing = sales.find(isDifferenceDue)
  Object.assign(order, {
    afterSaleStatus: sales.some(isOpen) ? afterSaleOpen : undefined,
    returnFreightDue: owing?.freightDifference,
    returnFreightAfterSaleId: owing?.id,
  })
}

/**
 * State changes go through here to keep the order's marks in step. The sale must already be in
 * `db.studyAfterSales`, or `markOrder` doesn't see it.
 */
export function change(db: Db, sale: AfterSale, fields: Partial<AfterSale>) {
  Object.assign(sale, fields)
  markOrder(db, orderOf(db, sale))
  return sale
}

export function tell(db: Db, sale: AfterSale, side: 'buyer' | 'seller', title: string, text: string) {
  const goods = orderOf(db, sale).items.find(({ id }) => id === sale.orderItemId)?.productName
  const notice: StudyNotification = {
    id: newId('TZ'),
    category: 'afterSale',
    businessId: sale.id,
    orderId: sale.orderId,
    seller: side === 'seller',
    title,
    content: `「${goods}」${text}`,
    time: timeText(),
  }
  // The side and "UserId" together form the name of the field with the recipient. The newest
  // notice goes to the front.
  db.studyNotices.unshift({ userId: sale[`${side}UserId`], read: false, notice })
}

/** Runs `act` later, if the after-sale is then still in one of these states. */
function later({ server }: Clock, sale: AfterSale, seconds: number, states: SaleStatus[], act: () => void) {
  // Timers are not cancelled when a sale moves on. The state is checked when the time is up, so a
  // deadline that was met in the meantime does nothing.
  server.timers.after(seconds, () => isSaleIn(sale, ...states) && act())
}

/** Money goes back the way it came; what WeChat returns doesn't pass the balance. */
function payBack(db: Db, sale: AfterSale, amount: number) {
  if (orderOf(db, sale).payMethod === paidBy.balance)
    refundToBalance(db, sale.buyerUserId, amount, aboutSale(sale))
  const now = timeText()
  change(db, sale, {
    afterSaleStatus: saleStatus.success,
    refundStatus: refundStatus.refunded,
    actualRefundAmount: amount,
    refundTime: now,
    finishTime: now,
  })
}

/** Refunds a paid order that was cancelled, and answers the trade number of the refund. */
export function refundCancelledOrder(db: Db, order: StudyOrder, reasonCode: string) {
  // Enters the list as approved and is paid back at once, without the timer of `startRefund`, so
  // the order's cancellation has its trade number straight away.
  const sale = newAfterSale(order, {
    refundReasonCode: `ORDER_CANCEL_${reasonCode || 'OTHER'}`,
    goodsRefundAmount: order.productAmount,
    freightRefundAmount: order.freightAmount,
    sellerResult: sellerResults.approved,
    sellerProcessTime: timeText(),
    refundTradeNo: orderNumber(),
  })
  db.studyAfterSales.push(sale)
  payBack(db, sale, order.payAmount)
  return sale.refundTradeNo!
}

/** Freight that the buyer still owes is taken out of the refund. */
export function startRefund(clock: Clock, sale: AfterSale) {
  const { db } = clock
  // Worked out before the difference is marked as paid, and kept for the timer below, so that the
  // record and the payment use the same amount.
  const deduction = Number(freightRefundDeduction(sale))
  if (deduction)
    change(db, sale, {
      freightRefundDeductionAmount: deduction,
      differencePayStatus: differenceStatus.paid,
    })
  change(db, sale, {
    afterSaleStatus: saleStatus.processing,
    refundStatus: refundStatus.underway,
    refundTradeNo: orderNumber(),
  })

  later(clock, sale, pace.refund, ['processing'], () => {
    const order = orderOf(db, sale)
    // With 40 asked for and 6 of freight owed, the buyer gets 34.
    const amount = less(sale.applyRefundAmount, deduction)
    payBack(db, sale, amount)
    // The seller loses the amount asked for, without the buyer's deduction, but no more than he
    // has to receive: 40 asked for and 35 receivable cost him 35.
    const lost = Math.min(Number(sale.applyRefundAmount), order.sellerReceivable)
    order.sellerReceivable = less(order.sellerReceivable, lost)
    // For a settled order the loss is also taken from the seller's balance, limited to what is
    // there, so this step can't overdraw it.
    if (db.settledStudyOrders.includes(order.id))
      takeFromBalance(
        db,
        sale.sellerUserId,
        Math.min(lost, balanceOf(db, sale.sellerUserId)),
        aboutSale(sale),
      )
    // Has to come after `payBack`: only then does this sale count as a success in `leftOf`. Before
    // it, the refund of the last line would leave the order open.
    if (order.items.every((item) => !leftOf(db, order, item)))
      closeOrder(db, order, 'FULL_REFUND', '商品已全部退款')
    tell(db, sale, 'buyer', '退款成功', `的退款 ¥${amount.toFixed(2)} 已原路退回。`)
  })
}

/**
 * The code is the end of the order id read backwards: an id that ends in 1234 gives 4321.
 */
export const returnCode = ({ orderId }: AfterSale) => ({
  returnPickupCode: [...orderId.slice(-4)].reverse().join(''),
  returnPickupCodeStatus: returnCodeStatus.valid,
})

export function returnAddressOf(db: Db, order: StudyOrder) {
  return studyById(db, order.bookstoreId)?.addressDetail
}

/** A prepaid pick-up that won't take place is paid back. */
export function dropPickup(db: Db, sale: AfterSale) {
  // Read before the status is overwritten. The new status keeps a second call from paying the same
  // freight back again, and a prepayment that was only due is cleared.
  const wasPaid = isPrepaymentIn(sale, 'paid')
  if (wasPaid) refundToBalance(db, freightPayerId(sale), Number(sale.estimatedReturnFreight), aboutSale(sale))
  sale.returnFreightPayStatus = wasPaid ? prepayStatus.paidBack : undefined
}

export function awaitReturn(clock: Clock, sale: AfterSale) {
  const { db } = clock
  change(db, sale, {
    afterSaleStatus: saleStatus.returning,
    buyerReturnDeadline: daysFromNow(allowedDays.return),
  })
  tell(db, sale, 'buyer', '卖家已同意退货', '请在期限内退回商品。')
  // A buyer who lets the time pass gets no refund for the goods, only a pick-up that was prepaid.
  // `change` runs after `dropPickup`, which writes to the sale directly, so the order's marks are
  // worked out from the final state.
  later(clock, sale, allowedDays.return * day, ['returning'], () => {
    dropPickup(db, sale)
    change(db, sale, {
      afterSaleStatus: saleStatus.closed,
      closeReason: '买家超时未退回商品',
      finishTime: timeText(),
    })
  })
}

export function approve(clock: Clock, sale: AfterSale, payer: FreightPayer, estimate: number) {
  const { db } = clock
  const order = orderOf(db, sale)
  change(db, sale, { sellerResult: sellerResults.approved, sellerProcessTime: timeText() })
  if (isRefundOnly(sale)) return startRefund(clock, sale)

  // The last line adds nothing unless the buyer collected the order himself; then the goods go
  // back by drop-off with a code.
  change(db, sale, {
    returnFreightPayer: payer,
    estimatedReturnFreight: estimate,
    returnAddressSnapshot: returnAddressOf(db, order),
    ...(isSelfPickup(order) && { returnMethod: returnMethods.dropoff, ...returnCode(sale) }),
  })
  // A pick-up at the seller's cost waits for his payment, so neither the returning state nor its
  // deadline starts here. An estimate of 0 leaves nothing to pay and goes straight on.
  if (isReturnBy(sale, 'pickup') && payer === payers.seller && estimate > 0)
    sale.returnFreightPayStatus = prepayStatus.due
  else awaitReturn(clock, sale)
}

export function awaitDecision(clock: Clock, sale: AfterSale, payer: FreightPayer) {
  // Stored first, because `change` looks for the order's after-sales in this list.
  clock.db.studyAfterSales.push(sale)
  change(clock.db, sale, { sellerHandleDeadline: daysFromNow(allowedDays.decision) })
  tell(clock.db, sale, 'seller', '收到售后申请', '的买家申请售后，请及时处理。')
  // A seller who doesn't answer in time has agreed. A sale that waits for prepaid freight can
  // still be pending after his approval, and `sellerResult` keeps it from being approved a second
  // time.
  later(
    clock,
    sale,
    allowedDays.decision * day,
    ['pending'],
    () => sale.sellerResult || approve(clock, sale, payer, 0),
  )
}

/** The seller's balance pays the freight that the buyer advanced; false when it is too low. */
export function compensate(db: Db, sale: AfterSale) {
  const amount = Number(sale.returnFreightConfirmedAmount)
  // Tested before either booking, so that a refusal leaves both balances and the sale as they
  // were. A balance equal to the amount is enough.
  if (balanceOf(db, sale.sellerUserId) < amount) return false
  takeFromBalance(db, sale.sellerUserId, amount, aboutSale(sale))
  refundToBalance(db, sale.buyerUserId, amount, aboutSale(sale))
  change(db, sale, {
    returnCompensationStatus: compensationStatus.paid,
    returnCompensationAmount: amount,
  })
  return true
}

export function confirmReturn(clock: Clock, sale: AfterSale, advanced: number) {
  if (isFreightAdvanced(sale)) {
    change(clock.db, sale, {
      returnFreightConfirmedTime: timeText(),
      returnFreightConfirmedAmount: advanced,
      returnCompensationStatus: compensationStatus.owed,
    })
    // The refund doesn't depend on the answer: when the seller's balance is too low, the
    // compensation stays owed and the buyer still gets his refund.
    if (advanced) compensate(clock.db, sale)
  }
  startRefund(clock, sale)
}

function awaitReceipt(clock: Clock, sale: AfterSale) {
  sale.sellerReceiveDeadline = daysFromNow(allowedDays.receipt)
  // A parcel sent by the buyer is in transit when this starts, one from the courier is already
  // received, so both states count. Without the seller's word the recorded freight is taken as the
  // advance, or 0 if there is none.
  later(clock, sale, allowedDays.receipt * day, ['transit', 'received'], () =>
    confirmReturn(clock, sale, Number(sale.actualReturnFreight ?? 0)),
  )
}

export function sendByOwnExpress(clock: Clock, sale: AfterSale, parcel: Partial<AfterSale>) {
  // Comes before `parcel` is written, because it pays back by the payer and the estimate that the
  // sale has now.
  dropPickup(clock.db, sale)
  change(clock.db, sale, {
    ...parcel,
    returnMethod: returnMethods.ownExpress,
    afterSaleStatus: saleStatus.transit,
    returnSentTime: timeText(),
  })
  tell(clock.db, sale, 'seller', '买家已寄回商品', '收到并检查后请确认退款。')
  awaitReceipt(clock, sale)
}

/** The courier weighs the parcel when he collects it: more than was prepaid is owed, less is paid back. */
export function bookPickup(clock: Clock, sale: AfterSale, pickup: Partial<AfterSale>, freight: number) {
  const { db } = clock
  change(db, sale, { ...pickup, afterSaleStatus: saleStatus.pickup })
  later(clock, sale, pace.collection, ['pickup'], () => {
    const prepaid = isPrepaymentIn(sale, 'paid') ? Number(sale.estimatedReturnFreight) : 0
    refundToBalance(db, freightPayerId(sale), less(prepaid, freight), aboutSale(sale))
    // With 12 prepaid and freight of 15 the difference is 3 and due. With freight of 10 it is -2,
    // no status is set, and the 2 have gone back to the payer above.
    change(db, sale, {
      afterSaleStatus: saleStatus.transit,
      returnSentTime: timeText(),
      actualReturnFreight: freight,
      freightDifference: sum([freight, -prepaid]),
      differencePayStatus: freight > prepaid ? differenceStatus.due : undefined,
    })
    // Set only once the parcel is collected, so delivery comes 8 seconds after that and 14 after
    // the booking.
    later(clock, sale, pace.delivery, ['transit'], () => {
      change(db, sale, { afterSaleStatus: saleStatus.received, returnDeliveredTime: timeText() })
      tell(db, sale, 'seller', '退货已签收', '请确认收货并退款。')
      awaitReceipt(clock, sale)
    })
  })
}
