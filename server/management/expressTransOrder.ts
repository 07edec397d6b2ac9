// Transfers: a courier takes the books of an order at one pavilion and delivers them to another.
import { shareOrderStatus } from '@/sharing/shared/shareRules'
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

interface Transfer {
  id: string
  orderId: string
  /** 1 a share, 3 a return, 5 picked books, 8 used books */
  orderType: number
  bookNum: number
  orderBookNum: number
  remark: string
  /** 1 waits for the courier, 2 taken, 3 delivered, 4 the customer never brought the books */
  expressStatus: '1' | '2' | '3' | '4'
  from: string
  to: string
}

const transfer = (
  { id, amount }: { id: string; amount: number },
  given: Partial<Transfer> & Pick<Transfer, 'orderType' | 'from' | 'to'>,
): Transfer => ({
  id: `ZY${id}`,
  orderId: id,
  bookNum: amount,
  orderBookNum: amount,
  remark: '',
  expressStatus: '1',
  ...given,
})

records('transferOrders', (db) => {
  const share = (status: number) => {
    const { id, shareBookNo } = db.bookShares.find((one) => one.status === status)!
    return { id, amount: shareBookNo }
  }
  const returned = db.orderLoans.find(({ status }) => status === 26)!
  const bought = db.orderSeconds.find(({ status }) => status === 4)!
  return [
    transfer(share(shareOrderStatus.inTransit), { orderType: 1, from: '006', to: '001', expressStatus: '2' }),
    transfer(share(shareOrderStatus.droppedOff), {
      orderType: 1,
      from: '007',
      to: '001',
      remark: '两个纸袋',
    }),
    transfer(returned, { orderType: 3, from: '010', to: returned.warehouseCode }),
    transfer(bought, { orderType: 8, from: bought.warehouseCode, to: '001' }),
  ]
})

/** Opens a transfer for each picking order whose books have to go on. */
function transfers(db: Db) {
  for (const order of pickingOrders(db)) {
    const { status, loanOrderId: id, amount, warehouseCode: from, combinedWarehouseCode: to } = order
    if (status !== 3 || db.transferOrders.some(({ orderId }) => orderId === id)) continue
    const bookNum = copiesToPick(db, order).filter(({ matchStatus }) => matchStatus === 1).length
    db.transferOrders.push(transfer({ id, amount }, { orderType: 5, from, to, bookNum }))
  }
  return db.transferOrders
}

const toTake = (db: Db, code: string) =>
  transfers(db).filter(({ from, expressStatus }) => from === code && expressStatus === '1')
const toDeliver = (db: Db, code: string) =>
  transfers(db).filter(({ to, expressStatus }) => to === code && ['1', '2'].includes(expressStatus))

const listed = ({ from: _from, to: _to, ...row }: Transfer) => ({ ...row, bookTotalNum: row.bookNum })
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
function move({ db, user, fields }: Call, before: '1' | '2', after: Transfer['expressStatus']) {
  needKeeper(user)
  const all = transfers(db)
  const rows = fields.ids.split(',').map((id) => all.find((one) => one.id === id) ?? refuse('订单不存在'))
  for (const { from, to, expressStatus } of rows) {
    keeperOf(db, user, before === '1' ? from : to)
    if (expressStatus !== before) refuse('订单状态已变更')
  }
  for (const row of rows) row.expressStatus = after
  return rows
}

const broughtBack = (db: Db, orderId: string) =>
  db.orderLoans.find(({ id, status }) => id === orderId && status === 26)

post('/client/expressTransOrder/boyTakeBook', (call) => void move(call, '1', '2'))

post('/client/expressTransOrder/boyArriveBook', (call) => {
  const { db } = call
  const underWay: number[] = [shareOrderStatus.inTransit, shareOrderStatus.droppedOff]
  for (const { orderId } of move(call, '2', '3')) {
    const picked = db.distributs.find(({ loanOrderId, status }) => loanOrderId === orderId && status === 3)
    const share = db.bookShares.find(({ id, status }) => id === orderId && underWay.includes(status))
    const returned = broughtBack(db, orderId)
    if (picked) arrive(db, picked)
    if (share) receive(share)
    if (returned) returned.status = 7
  }
})

get('/client/expressTransOrder/uerUndeliveredWarehouse', (call) => {
  for (const { orderId } of move(call, '1', '4')) {
    const returned = broughtBack(call.db, orderId)
    if (returned) returned.status = 25
  }
})
