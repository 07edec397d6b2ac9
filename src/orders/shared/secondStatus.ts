import type { Code } from '@/foundation/status/orderStates'

export const secondStatus = {
  unpaid: 1,
  paid: 2,
  matching: 3,
  matched: 4,
  shipped: 5,
  shippedToo: 6,
  done: 7,
  toTake: 8,
  cancelled: 9,
  notFound: 10,
  partlyFound: 11,
} as const

export type SecondStatus = keyof typeof secondStatus

export const isSecondIn = ({ status }: { status?: Code }, ...names: SecondStatus[]) =>
  names.some((name) => secondStatus[name] === Number(status))

/** The states under each tab of the bought used books. */
export const secondTabs: Partial<Record<string, SecondStatus[]>> = {
  pay: ['unpaid'],
  ship: ['paid', 'matching', 'matched', 'notFound', 'partlyFound'],
  receive: ['shipped', 'shippedToo'],
  selftake: ['toTake'],
  done: ['done'],
  closed: ['cancelled'],
}

/** A bought copy's own `status` once its price has been given back. */
export const copyRefunded = 5

export const isRefunded = ({ status }: { status?: Code }) => Number(status) === copyRefunded
