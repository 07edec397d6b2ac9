// Transfers: a courier takes the books of an order at one pavilion and delivers them to another.
import { isFound } from '@/loans/shared/loanOrderItem'
import { isLoanIn, loanStatus } from '@/loans/shared/loanStatus'
import { isPickingIn } from '@/management/operations/picking/pickingStatus'
import { carriedKinds, transferStatus } from '@/management/operations/transfers/expressTransOrder'
import { isSecondIn } from '@/orders/shared/secondStatus'
import { isShareIn, type ShareState } from '@/sharing/shared/shareRules'
import { records, type Db } from '../framework/records'
import { get, post, refuse, type Call } from '../framework/routes'
import { pavilionOf } from '../records/pavilions'
import { receive } from '../sharing/shareSteps'
import { isKeeperOf, keeperOf, needKeeper } from './keepers'
import { arrive, copiesToPick, pickingOrders } from './pickingSteps'

declare module '../framework/records' {
  interface Db {
    /** Read them through `transfers`. */
    transferOrders: Transfer[]
  }
}

type TransferStatus = (typeof transferStatus)[keyof typeof transferStatus]

interface Transfer {
  id: string
  /**
   * The id of the order whose books are carried: a share, a return, a used-book order, or the loan
   * order behind a picking order. The same id links back to it on arrival.
   */
  orderId: string
  /** See `carriedKinds`. */
  orderType: number
  /**
   * The books actually carried. It can be lower than `orderBookNum` when a picking order had books
   * that weren't found.
   */
  bookNum: number
  orderBookNum: number
  remark: string
  expressStatus: TransferStatus
  from: string
  to: string
}

/**
 * The id is derived from the order's id, so order 12 gives ZY12. `given` is spread last and can
 * replace the defaults, as the status and the book count do below.
 */
const transfer = (
  { id, amount }: { id: string; amount: number },
  given: Partial<Transfer> & Pick<Transfer, 'orderType' | 'from' | 'to'>,
): Transfer => ({
  id: `ZY${id}`,
  orderId: id,
  bookNum: amount,
  orderBookNum: amount,
  remark: '',
  expressStatus: transferStatus.waiting,
  ...given,
})

// The starting transfers are tied to existing orders. The records have to hold a share, a loan and
// a used-book order in the states asked for here, or building them throws.
records('transferOrders', (db) => {
  const share = (state: ShareState) => {
    const { id, shareBookNo } = db.bookShares.find((one) => isShareIn(one, state))!
    return { id, amount: shareBookNo }
  }
  const returned = db.orderLoans.find((order) => isLoanIn(order, 'brought'))!
  const bought = db.orderSeconds.find((order) => isSecondIn(order, 'matched'))!
  return [
    transfer(share('inTransit'), {
      orderType: carriedKinds.share,
      from: '006',
      to: '001',
      expressStatus: transferStatus.taken,
    }),
    transfer(share('droppedOff'), {
      orderType: carriedKinds.share,
      from: '007',
      to: '001',
      remark: '两个纸袋',
    }),
    transfer(returned, { orderType: carriedKinds.return, from: '010', to: returned.warehouseCode }),
    transfer(bought, { orderType: carriedKinds.usedBooks, from: bought.warehouseCode, to: '001' }),
  ]
})

/** Opens a transfer for each picking order whose books have to go on. */
function transfers(db: Db) {
  for (const order of pickingOrders(db)) {
    const { loanOrderId: id, amount, warehouseCode: from, combinedWarehouseCode: to } = order
    // An order that already has a transfer is skipped whatever the transfer's status, so calling
    // this repeatedly adds nothing twice and a delivered transfer isn't opened again.
    if (!isPickingIn(order, 'inTransfer') || db.transferOrders.some(({ orderId }) => orderId === id)) continue
    // Only found copies travel: with 3 ordered and 2 found, `bookNum` is 2 while `orderBookNum`
    // stays 3.
    const bookNum = copiesToPick(db, order).filter(isFound).length
    db.transferOrders.push(transfer({ id, amount }, { orderType: carriedKinds.picking, from, to, bookNum }))
  }
  // Returns the stored array, so changes to its rows last. Reading `db.transferOrders` directly
  // would miss picking orders that became ready since the last call.
  return db.transferOrders
}

const toTake = (db: Db, code: string) =>
  transfers(db).filter(({ from, expressStatus }) => from === code && expressStatus === transferStatus.waiting)
/**
 * Waiting transfers are included, so the destination sees books before the courier has them. Until
 * it is taken, a transfer is listed at both its origin and its destination.
 */
const toDeliver = (db: Db, code: string) =>
  transfers(db).filter(
    ({ to, expressStatus }) =>
      to === code && (expressStatus === transferStatus.waiting || expressStatus === transferStatus.taken),
  )

/**
 * Leaves out the two pavilion codes and repeats the book count under a second name.
 */
const listed = ({ from: _from, to: _to, ...row }: Transfer) => ({ ...row, bookTotalNum: row.bookNum })
/**
 * Two transfers of 3 and 4 books give `orderNum` 2 and `bookNum` 7.
 */
const totals = (rows: Transfer[]) => ({
  orderNum: rows.length,
  bookNum: rows.reduce((sum, { bookNum }) => sum + bookNum, 0),
})

function placeOf(db: Db, warehouseCode: string) {
  const { warehouse, contactNumber, province, city, county, address } = pavilionOf(db, warehouseCode)!
  return { warehouse, contactNumber, province, city, county, address }
}

get('/client/applet/bookWarehouse/queryWarehouseOrderNum', ({ db, user }) => {
  needKeeper(user)
  // `takeBookNum` and `giveBookNum` count transfers here, so one with five books adds 1. Pavilions
  // with nothing to take or deliver are left out.
  return db.pavilions
    .filter(({ warehouseCode }) => isKeeperOf(user, warehouseCode))
    .map(({ warehouseCode }) => ({
      warehouseCode,
      ...placeOf(db, warehouseCode),
      takeBookNum: toTake(db, warehouseCode).length,
      giveBookNum: toDeliver(db, warehouseCode).length,
    }))
    .filter(({ takeBookNum, giveBookNum }) => takeBookNum || giveBookNum)
})

/** Grouped by destination. */
get('/client/applet/bookWarehouse/queryWarehouseTakeList', ({ db, user, fields }) => {
  const waiting = toTake(db, keeperOf(db, user, fields.warehouseCode).warehouseCode)
  // The set keeps each destination once, in the order of first appearance: rows to 001, 006 and
  // 001 give two groups, the first with two rows.
  return [...new Set(waiting.map(({ to }) => to))].map((code) => {
    const rows = waiting.filter(({ to }) => to === code)
    return {
      bookWarehouseInfoAndNumBean: { ...placeOf(db, code), ...totals(rows) },
      takeBookBean: rows.map(listed),
    }
  })
})

get('/client/applet/bookWarehouse/queryWarehouseArriveList', ({ db, user, fields }) => {
  const rows = toDeliver(db, keeperOf(db, user, fields.warehouseCode).warehouseCode)
  return { ...totals(rows), operateExpressTransOrders: rows.map(listed) }
})

/** Moves all the transfers of `ids` or none: waiting ones at their origin, taken ones at their destination. */
function move({ db, user, fields }: Call, before: TransferStatus, after: TransferStatus) {
  needKeeper(user)
  const all = transfers(db)
  const rows = fields.ids.split(',').map((id) => all.find((one) => one.id === id) ?? refuse('订单不存在'))
  for (const { from, to, expressStatus } of rows) {
    // The status to be left decides whose keeper is asked: books still waiting are with the
    // origin, books already taken are due at the destination.
    keeperOf(db, user, before === transferStatus.waiting ? from : to)
    if (expressStatus !== before) refuse('订单状态已变更')
  }
  // Written in a second loop, after every row has passed both checks. The rows are the stored
  // ones, and the callers use them to move the orders behind them.
  for (const row of rows) row.expressStatus = after
  return rows
}

/**
 * Finds the loan only while it is still at 'brought', so a loan that has moved on in the meantime
 * is left alone.
 */
const broughtBack = (db: Db, orderId: string) =>
  db.orderLoans.find((order) => order.id === orderId && isLoanIn(order, 'brought'))

post(
  '/client/expressTransOrder/boyTakeBook',
  (call) => void move(call, transferStatus.waiting, transferStatus.taken),
)

post('/client/expressTransOrder/boyArriveBook', (call) => {
  const { db } = call
  for (const { orderId } of move(call, transferStatus.taken, transferStatus.delivered)) {
    // The transfer's kind isn't consulted. The order id is looked up among picking orders, shares
    // and loans, each with a test of its state, and whatever is still under way moves on.
    // Used-book orders have no branch here.
    const picked = db.distributs.find(
      (order) => order.loanOrderId === orderId && isPickingIn(order, 'inTransfer'),
    )
    const share = db.bookShares.find(
      (order) => order.id === orderId && isShareIn(order, 'inTransit', 'droppedOff'),
    )
    const returned = broughtBack(db, orderId)
    if (picked) arrive(db, picked)
    if (share) receive(share)
    if (returned) returned.status = loanStatus.returned
  }
})

get('/client/expressTransOrder/uerUndeliveredWarehouse', (call) => {
  // Only a waiting transfer can be given up, and only by a keeper of its origin; once the books
  // are taken, `move` refuses.
  for (const { orderId } of move(call, transferStatus.waiting, transferStatus.neverBrought)) {
    const returned = broughtBack(call.db, orderId)
    // Undoes the bringing: the loan goes back to the state in which the reader still has to bring
    // the books.
    if (returned) returned.status = loanStatus.toBring
  }
})
