import type { Code } from '@/foundation/status/orderStates'

/** `forming`, `groupFailed` and `toTake` occur only in group buys. */
export const newStatus = {
  unpaid: 1,
  forming: 2,
  preparing: 3,
  delivering: 4,
  done: 5,
  cancelled: 6,
  paid: 7,
  groupFailed: 8,
  toTake: 9,
} as const

export type NewStatus = keyof typeof newStatus

export const isNewIn = ({ status }: { status?: Code }, ...names: NewStatus[]) =>
  names.some((name) => newStatus[name] === Number(status))

/** What `orderType` says. */
export const newTypes = { newBook: 1, groupBuy: 2 } as const
export type NewKind = keyof typeof newTypes

export const isGroupBuy = ({ orderType }: { orderType?: Code }) => Number(orderType) === newTypes.groupBuy
