import type { Code } from '@/foundation/status/orderStates'

/** What is picked for: a loan, a purchase of used books, or an order of the points mall. */
export const pickingKind = { loan: '1', purchase: '4', goods: '5' } as const
export type PickingKind = (typeof pickingKind)[keyof typeof pickingKind]

export const isGoods = (orderType: Code) => String(orderType) === pickingKind.goods

/** `inTransfer` to another pavilion; `notFound`: none of its books. */
export const pickingStatus = {
  toPick: 1,
  picked: 2,
  inTransfer: 3,
  done: 4,
  cancelled: 5,
  notFound: 6,
} as const

export const isPickingIn = ({ status }: { status?: Code }, ...names: (keyof typeof pickingStatus)[]) =>
  names.some((name) => pickingStatus[name] === Number(status))
