// A pavilion's orders of each kind in a period, and the memberships that it has recommended.
import { fixed, mul, numadd } from '@/foundation/money'
import { get, paged, type Call } from '../framework/routes'
import { timeOf } from '../framework/time'
import { newestFirst } from '../records/purchases'
import { secondItems, secondRow } from '../records/usedOrders'
import { keeperOf } from './keepers'

const commissionRate = 0.1

/** The bounds come as `startTime` and `endTime`, or joined by "_" as `orderTimes`; without any, all counts. */
export function isInPeriod(moment: string, fields: Call['fields']) {
  const [start, end] = fields.orderTimes ? fields.orderTimes.split('_') : [fields.startTime, fields.endTime]
  return !start || !end || (timeOf(start) <= timeOf(moment) && timeOf(moment) <= timeOf(end))
}

function sharesOf({ db, user, fields }: Call) {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  return db.bookShares
    .filter(({ warehouseId, createTime }) => warehouseId === warehouseCode && isInPeriod(createTime, fields))
    .sort((one, other) => other.createTime.localeCompare(one.createTime))
    .map(({ id, shareBookNo }) => ({ id, shareBookNo }))
}

/** The pavilion's orders in the period and the states that are asked for. */
function ordersOf<Order extends { warehouseCode: string; orderTime: string; status: number }>(
  orders: Order[],
  { db, user, fields }: Call,
) {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const states = fields.statusArr || fields.status
  return newestFirst(orders).filter(
    (order) =>
      order.warehouseCode === warehouseCode &&
      isInPeriod(order.orderTime, fields) &&
      (!states || states.split(',').includes(String(order.status))),
  )
}

function recommended({ db, user, fields }: Call, warehouseCode: string) {
  keeperOf(db, user, warehouseCode)
  return newestFirst(db.orderVips).filter(
    (order) =>
      order.paid && order.recommendWarehouseCode === warehouseCode && isInPeriod(order.orderTime, fields),
  )
}

get('/client/applet/bookShare/queryOperationInfo', (call) => paged(sharesOf(call), call.fields))

get('/client/applet/bookShare/queryOperationSum', (call) => {
  const shares = sharesOf(call)
  return shares.length ? [{ shareBookNo: shares.reduce((sum, { shareBookNo }) => sum + shareBookNo, 0) }] : []
})

get('/client/applet/orderSecond/query', (call) => {
  const { db, fields } = call
  const rows = ordersOf(db.orderSeconds, call).map((order) => ({
    ...secondRow(db, order),
    amountTotal: secondItems(db, order).length,
  }))
  return paged(rows, fields)
})

get('/client/applet/orderVip/queryOperationInfo', (call) =>
  paged(
    recommended(call, call.fields.warehouseCode).map(({ id, vipType, type }) => ({ id, vipType, type })),
    call.fields,
  ),
)

get('/client/applet/orderVip/query', (call) => ({
  list: recommended(call, call.fields.recommendWarehouseCode).map(({ userId, orderTime }) => {
    const { shareBookNo, userName } = call.db.users.find((user) => user.userId === userId)!
    return { shareBookNo, userName, orderTime }
  }),
}))

get('/client/applet/orderVip/estimatedProfit', (call) => {
  const fees = recommended(call, call.fields.recommendWarehouseCode).map(({ buyActualFee }) => buyActualFee)
  return fees.length ? Number(fixed(mul(numadd(0, 0, ...fees), commissionRate))) : null
})
