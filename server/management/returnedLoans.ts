// Loans that have come back: what waits for its check, and what waits for a shelf.
import { mustBePaidFor } from '@/loans/shared/loanOrderItem'
import { isLoanIn, type LoanStatus } from '@/loans/shared/loanStatus'
import { records, type Db } from '../framework/records'
import { get, paged, post, refuse } from '../framework/routes'
import { finishLoan } from '../loans/orderLoanCancel'
import { copyOf, copyStatus, type BookItem } from '../records/copies'
import type { OrderLoan } from '../records/loans'
import { keeperOf, needKeeper } from './keepers'

declare module '../framework/records' {
  interface Db {
    /** The ids of the loan items whose copies have been put back on a shelf. */
    shelvedItems: Set<string>
  }
}

records('shelvedItems', (db) => {
  const ended = db.orderLoans.filter((order) => isLoanIn(order, 'done')).map(({ id }) => id)
  return new Set(db.loanOrderItems.filter((item) => ended.includes(item.loanOrderId)).map(({ id }) => id))
})

const awaitingCheck: LoanStatus[] = ['toBring', 'brought', 'returned', 'checkSaved', 'checkRejected']
/** A loan is `done` with its paid compensation, also when its other copies still wait for a shelf. */
const checked: LoanStatus[] = ['toCompensate', 'checked', 'done']

/** The pavilion to which the books were brought. */
export const returnedTo = (order: OrderLoan) => order.returnWarehouseCode || order.warehouseCode

const returnsOf = (db: Db, warehouseCode: string, states: LoanStatus[]) =>
  db.orderLoans.filter((order) => returnedTo(order) === warehouseCode && isLoanIn(order, ...states))

/** The items of checked loans that are neither compensated nor on a shelf again. */
const itemsToShelve = (db: Db, orders: OrderLoan[]) =>
  db.loanOrderItems
    .filter(({ loanOrderId }) =>
      orders.some((order) => order.id === loanOrderId && isLoanIn(order, ...checked)),
    )
    .filter((item) => !mustBePaidFor(item) && copyOf(db, item.bookItemId)?.status === copyStatus.held)
    .filter(({ id }) => !db.shelvedItems.has(id))

export const copiesToShelve = (db: Db, orders: OrderLoan[]) =>
  itemsToShelve(db, orders).map(({ bookItemId, categoryName, author, frontImgId }) => ({
    id: bookItemId,
    categoryName,
    author,
    frontImgId,
  }))

export const awaitsShelf = (db: Db, copy: BookItem) =>
  itemsToShelve(db, db.orderLoans).some(({ bookItemId }) => bookItemId === copy.id)

/** The copies can be borrowed again. A loan without a debt ends with the last of its copies. */
export function shelveReturned(db: Db, copies: BookItem[]) {
  for (const { id, loanOrderId, bookItemId } of itemsToShelve(db, db.orderLoans)) {
    const copy = copies.find((one) => one.id === bookItemId)
    if (!copy) continue
    copy.status = copyStatus.onShelf
    db.shelvedItems.add(id)
    const order = db.orderLoans.find((one) => one.id === loanOrderId)!
    if (isLoanIn(order, 'checked') && !itemsToShelve(db, [order]).length) finishLoan(db, order)
  }
}

get('/client/applet/orderLoan/checkOrderNumAndBookNum', ({ db, user, fields }) => {
  const orders = returnsOf(db, keeperOf(db, user, fields.warehouseCode).warehouseCode, awaitingCheck)
  return { checkOrder: orders.length, checkOrderBookNum: orders.reduce((sum, { amount }) => sum + amount, 0) }
})

get('/client/applet/bookItem/queryToBeShelved', ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  return paged(copiesToShelve(db, returnsOf(db, warehouseCode, checked)), fields)
})

post('/client/applet/orderLoan/itemsByItemStatus', ({ db, user, fields }) => {
  needKeeper(user)
  const ids = fields.orderIds.split(',').filter(Boolean)
  const orders = ids.map((orderId) => db.orderLoans.find(({ id }) => id === orderId) ?? refuse('订单不存在'))
  for (const order of orders) keeperOf(db, user, returnedTo(order))
  return { items: copiesToShelve(db, orders), orderIds: `[${ids.join(', ')}]` }
})
