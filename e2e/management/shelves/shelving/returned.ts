import type { LocalServer } from '../../../../server/index'

/** A loan of two books of the first pavilion that has passed its return check; the first is part of a series. */
export function checkedReturn(db: LocalServer['db']) {
  const order = db.orderLoans.find(({ status, warehouseCode }) => status === 4 && warehouseCode === '001')!
  Object.assign(order, { status: 30, orderType: 2, returnWarehouseCode: '001' })
  const items = db.loanOrderItems.filter(({ loanOrderId }) => loanOrderId === order.id)
  const copies = items.map(({ bookItemId }) => db.copies.find(({ id }) => id === bookItemId)!)
  return { order, items, copies }
}
