import { getData, post, success, type Rows } from '@/foundation/request'
import type { LoanOrderItem } from '@/loans/shared/loanOrderItem'
import { loanStatus, type OrderLoan } from '@/loans/shared/orderLoan'
import { positive } from '@/payment/feeCalculateDetail'
import type { CheckoutGroup } from './checkout'
import type { Checkout } from './useCheckout'

/** What a checkout has made: one order, or from two pavilions on a group of them under one id. */
export interface MadeOrder {
  orderId: string
  orderNum: number
}

export type OrderRow = OrderLoan & { orderGroupId?: string | null; categoryNames?: string | null }

async function query(fields: object) {
  const page = { pageNum: 1, pageSize: 20 }
  const reply = await getData<Rows<OrderRow>>('/client/orderLoan/query', { ...page, ...fields })
  return success(reply) ? reply.data.list : undefined
}

const rowsOf = ({ orderId, orderNum }: MadeOrder) =>
  query(orderNum > 1 ? { orderGroupId: orderId } : { orderId })

const isUnpaid = ({ status }: OrderRow) => Number(status) === loanStatus.unpaid
const isCancelled = ({ status }: OrderRow) => Number(status) === loanStatus.cancelled

/** How an order stands; nothing without an answer. */
export async function stateOf(order: MadeOrder): Promise<'unpaid' | 'paid' | 'gone' | undefined> {
  const rows = await rowsOf(order)
  if (!rows) return undefined
  if (rows.some(isUnpaid)) return 'unpaid'
  return rows.every(isCancelled) ? 'gone' : 'paid'
}

/** Gives the books of an unpaid order back, so that they can be ordered anew. */
export async function cancelMade(order: MadeOrder) {
  const rows = (await rowsOf(order)) ?? []
  const reason = '重新提交订单'
  const cancel = ({ id: orderId }: OrderRow) => post('/client/orderLoan/cancel', { orderId, reason })
  await Promise.all(rows.filter(isUnpaid).map(cancel))
}

const titles = (names: readonly (string | null | undefined)[]) => [...names].sort().join()

const holds = ({ warehouseCode, categoryNames }: OrderRow, group: CheckoutGroup) =>
  warehouseCode === group.warehouseCode &&
  titles((categoryNames ?? '').split(',')) === titles(group.list.map(({ categoryName }) => categoryName))

/** The unpaid orders that hold just the books of a checkout. */
export function unpaidOrders(rows: readonly OrderRow[], groups: readonly CheckoutGroup[]): OrderRow[] {
  const checkouts = new Map<string, OrderRow[]>()
  for (const row of rows.filter(isUnpaid)) {
    const id = row.orderGroupId || row.id
    checkouts.set(id, [...(checkouts.get(id) ?? []), row])
  }
  const same = (orders: OrderRow[]) =>
    orders.length === groups.length && groups.every((group) => orders.some((row) => holds(row, group)))
  return [...checkouts.values()].find(same) ?? []
}

/** Whether orders hold those copies that the reader has chosen. */
async function holdCopies(orders: readonly OrderRow[], groups: readonly CheckoutGroup[]) {
  const chosen = groups.flatMap(({ list }) => list.flatMap(({ bookItemId }) => bookItemId || []))
  if (!chosen.length) return true
  const replies = await Promise.all(
    orders.map(({ id: orderId }) => getData<LoanOrderItem[]>('/client/orderLoan/items', { orderId })),
  )
  const held = replies.flatMap((reply) => reply?.data ?? []).map(({ bookItemId }) => bookItemId)
  return chosen.every((copy) => held.includes(copy))
}

/**
 * An order that the reader has made of the same books before, and whose answer was lost or whose payment was given up:
 * it is paid instead of a second one. One on other terms is cancelled. Nothing without an answer.
 */
export async function findMade(checkout: Checkout): Promise<{ order?: MadeOrder } | undefined> {
  const { groups, day, isScanBook, feeCalculateDetail: fee } = checkout
  const rows = await query({ finished: 0 })
  if (!rows) return undefined
  const found = unpaidOrders(rows, groups)
  const [first] = found
  if (!first) return {}
  const order = { orderId: first.orderGroupId || first.id, orderNum: found.length }
  const isSame =
    Number(first.time) === day &&
    (Number(first.warehouseItemType) === 3) === isScanBook &&
    positive(first.couponReadTotalMoney) === positive(fee?.couponDeduction) &&
    positive(first.cardTotalMoney) === positive(fee?.cardTotalMoney)
  if (isSame && (await holdCopies(found, groups))) return { order }
  await cancelMade(order)
  return {}
}
