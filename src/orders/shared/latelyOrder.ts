import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'

/** One of the reader's recent orders. Its other fields are those of its kind's own record. */
export type LatelyOrder = { id: string } & Sparse<{
  /** See `recentTypes`. */
  orderType: Code
  status: Code
}>

const queryTypes = { hub: 1, meTab: 2 }

/** The recent orders of every kind, unpaged; nothing when they could not be read. */
export const queryLatelyOrder = async (place: keyof typeof queryTypes) =>
  rowsOf(await getData<LatelyOrder[]>('/client/order/queryLatelyOrder', { queryType: queryTypes[place] }))
