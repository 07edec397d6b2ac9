// Picking orders: one for each paid order whose books the keeper has to gather.
import { isFound } from '@/loans/shared/loanOrderItem'
import { isPickingIn } from '@/management/operations/picking/pickingStatus'
import { get, post, refuse, type Call } from '../framework/routes'
import { isKeeperOf, keeperOf, needKeeper } from './keepers'
import { copiesToPick, finish, pickingItems, pickingOrders, reallocate, start } from './pickingSteps'
import { pagedWithTotal } from './shareLists'

/** The named orders, for a keeper of all their pavilions. */
function keptOrders({ db, user }: Call, ids: string[]) {
  // Needed even with the loop below: an empty list of ids would otherwise pass with no check at
  // all.
  needKeeper(user)
  const all = pickingOrders(db)
  // Empty ids, as from splitting an empty text, are dropped, while an unknown id refuses the whole
  // request.
  const orders = ids.filter(Boolean).map((id) => all.find((one) => one.id === id) ?? refuse('配货单不存在'))
  for (const { warehouseCode } of orders) keeperOf(db, user, warehouseCode)
  return orders
}

function openOrders(call: Call, ids: string[]) {
  const orders = keptOrders(call, ids)
  // `every` is true for an empty list, so a request that names no order has to be refused
  // separately.
  if (!orders.length) refuse('配货单不存在')
  // One order in another state refuses them all, so the callers never work through part of a list.
  return orders.every((order) => isPickingIn(order, 'toPick')) ? orders : refuse('当前状态不可配货')
}

get('/client/applet/distribut/query', ({ db, user, fields }) => {
  const ids = fields.ids || fields.id
  if (ids) needKeeper(user)
  else keeperOf(db, user, fields.warehouseCode)
  // Named orders of pavilions the caller doesn't keep are left out silently. Without ids the list
  // is that of one pavilion, whose keeper was checked above, and an empty status lets every state
  // through.
  const rows = pickingOrders(db).filter(({ id, warehouseCode, status }) =>
    ids
      ? ids.split(',').includes(id) && isKeeperOf(user, warehouseCode)
      : warehouseCode === fields.warehouseCode && (!fields.status || String(status) === fields.status),
  )
  // For named orders the paging fields of the request are not passed on.
  return pagedWithTotal(rows, ids ? { pageFlag: 'false' } : fields)
})

post<{ updateBasketList?: { orderId: string }[] }>('/client/applet/distribut/startDistribute', (call) => {
  const ids = (call.body.updateBasketList ?? []).map(({ orderId }) => orderId)
  // `openOrders` runs once, before the first `start`, so all orders are checked before any
  // changes.
  for (const order of openOrders(call, ids)) start(call.db, order)
})

get('/client/applet/distribut/queryUnDistribut', (call) =>
  keptOrders(call, call.fields.disIds.split(','))
    .filter(({ orderType }) => orderType === call.fields.orderType)
    .flatMap((order) => pickingItems(call.db, order)),
)

post('/client/applet/distribut/reDistribute', (call) => {
  const { db, user, fields } = call
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  // The request names the item but not its picking order, so the pavilion's open orders of the
  // given type are searched for it.
  for (const order of pickingOrders(db)) {
    const isMeant = order.warehouseCode === warehouseCode && order.orderType === fields.orderType
    if (!isMeant || !isPickingIn(order, 'toPick')) continue
    const item = copiesToPick(db, order).find(({ id }) => id === fields.orderItemId)
    // Returns at the first match; the refusal below is reached only when no open order has the
    // item.
    if (item) return reallocate(db, order, item)
  }
  refuse('配货单不存在')
})

/**
 * `disOrderId` is the id of the picking order, and `matchStatus` is what `isFound` reads.
 */
interface Finish {
  orderItemFinishBeans?: { orderItemId: string; disOrderId: string; matchStatus: string }[]
}

post<Finish>('/client/applet/distribut/finishDistribute', (call) => {
  const beans = call.body.orderItemFinishBeans ?? []
  // All decisions are collected before any order is finished. If an order has items a and b and
  // only a was decided, the request is refused with nothing changed, even for the other orders.
  const results = openOrders(call, call.fields.orderId.split(',')).map((order) => {
    // A decision has to match both ids, so one given for another picking order doesn't count.
    const decisionOn = (id: string) =>
      beans.find((bean) => bean.disOrderId === order.id && bean.orderItemId === id) ??
      refuse('还有图书未确认')
    const ids = pickingItems(call.db, order).map(({ id }) => id)
    return { order, found: ids.filter((id) => isFound(decisionOn(id))) }
  })
  for (const { order, found } of results) finish(call.server, order, found)
})
