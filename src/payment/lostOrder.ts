import { getData, type Flag, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'

/** What a checkout has made: one order, or from two pavilions on a group of them under one id. */
export interface MadeOrder {
  orderId: string
  orderNum: number
}

/** In every kind of order. */
export const unpaid = 1

/**
 * The order by which those of several pavilions are known. They are paid together, but each can be paid or cancelled by
 * itself too: while one is unpaid there is something to pay, and only when all have ended has the group.
 */
export function orderOfGroup<Row extends { status?: Code }>(
  rows: readonly Row[] | undefined,
  ended: readonly number[],
) {
  const isUnpaid = ({ status }: Row) => Number(status) === unpaid
  const isLeft = ({ status }: Row) => !ended.includes(Number(status))
  return rows?.find(isUnpaid) ?? rows?.find(isLeft) ?? rows?.[0]
}

/** How a list is asked for the orders of a group, and for the cancelled ones, which it may leave out otherwise. */
const groupLists = {
  '/client/orderLoan': { all: {}, cancelled: { finished: 11 } },
  '/client/orderSecond': { all: { queryType: 1 }, cancelled: { tab: 'closed' } },
}

/** The orders of a group; none while they are newer than the list. */
export async function ordersOfGroup<Row extends { status?: Code }>(
  path: keyof typeof groupLists,
  orderGroupId: string,
  ended: readonly number[],
  flag?: Flag,
) {
  const { all, cancelled } = groupLists[path]
  const ask = async (more?: object) =>
    rowsOf(await getData<Rows<Row>>(`${path}/query`, { orderGroupId, ...all, ...more }, flag))
  const rows = await ask()
  if (rows?.length !== 0) return rows
  // Cancelled orders in personal studies may come with them.
  return (await ask(cancelled))?.filter(({ status }) => ended.includes(Number(status)))
}

/** What a search for an order has brought; "unknown" when the server's lists don't tell. */
export type Found<Order = MadeOrder> = Order | 'none' | 'unknown'

/** False when one comparison fails, true when all hold, and nothing when a missing field leaves it open. */
export const verdict = (...checks: (boolean | undefined)[]) =>
  checks.includes(false) ? false : checks.every(Boolean) || undefined

/** Nothing when the server's value is missing. */
export const same = (known: unknown, wanted: unknown) =>
  known == null ? undefined : String(known) === String(wanted)

/** Compares two lists of tuples in any order; nothing when a value is missing in either. */
export function sameItems(known: unknown[][] | undefined, wanted: unknown[][]) {
  if (!known?.length || [...known, ...wanted].flat().some((value) => value == null)) return undefined
  return known.map(String).sort().join() === wanted.map(String).sort().join()
}

/**
 * Picks a checkout's order from a list; `parts` has a test for each order that the checkout makes. Lists don't tell
 * a group's id, so a group stays unknown.
 */
export function pickOrder<Row extends { id?: string | null }>(
  rows: readonly Row[],
  parts: ((row: Row) => boolean | undefined)[],
): Found {
  const [row, ...more] = rows.filter((one) => parts.some((fits) => fits(one) !== false))
  if (!row) return 'none'
  const certain = parts.length === 1 && !more.length && parts.every((fits) => fits(row))
  return certain && row.id ? { orderId: row.id, orderNum: 1 } : 'unknown'
}
