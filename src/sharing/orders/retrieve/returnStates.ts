import type { Code } from '@/foundation/status/orderStates'

export const returnStates = { waiting: 1, done: 2, cancelled: 3 } as const

export const isReturnIn = (order: { status?: Code } | undefined, state: keyof typeof returnStates) =>
  Number(order?.status) === returnStates[state]
