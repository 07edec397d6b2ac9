import type { LocalServer } from '../../../server/index'

/** Moves orders to the first pavilion, so that each of its six to-do blocks has work. */
export function fillTodos({ orderLoans, orderSeconds }: LocalServer['db']) {
  const move = <Order extends { status: number; warehouseCode: string }>(orders: Order[], status: number) =>
    Object.assign(
      orders.find((order) => order.status === status)!,
      { warehouseCode: '001', returnWarehouseCode: '001' },
    )
  move(orderLoans, 7)
  move(orderLoans, 10)
  return { loan: move(orderLoans, 2), purchase: move(orderSeconds, 2) }
}
