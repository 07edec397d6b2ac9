import { getData } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { writeOffKinds } from '@/foundation/writeOff/writeOffCodes'
import { loanStatus } from './orderLoan'

/** What a reader takes from a pavilion's shelves: a loan, or used copies that were bought. */
export const takenOrders = {
  borrow: {
    path: '/client/orderLoan',
    orderType: writeOffKinds.loan,
    taken: loanStatus.onLoan,
    cancelled: loanStatus.cancelled,
  },
  second: { path: '/client/orderSecond', orderType: writeOffKinds.usedBook, taken: 7, cancelled: 9 },
} as const

export type TakenKind = keyof typeof takenOrders

interface TakenOrder {
  status?: Code
  /** Of a loan: which way its books go. */
  orderType?: Code
  evaluateId?: string | null
}

/** How such an order stands, for pages that don't show it; nothing when it can't be read. */
export async function readTakenOrder(kind: TakenKind, orderId: string) {
  const order = (await getData<TakenOrder>(`${takenOrders[kind].path}/detail`, { orderId })).data
  return order?.status == null ? undefined : order
}
