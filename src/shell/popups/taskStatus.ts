import type { Code } from '@/foundation/status/orderStates'

/** Of a task in the free centre: it still collects likes, its prize has been paid out, or is about to be. */
export const taskStatus = { collecting: 1, paidOut: 2, reached: 3 } as const

export const isTaskIn = (task: { status?: Code } | null | undefined, state: keyof typeof taskStatus) =>
  Number(task?.status) === taskStatus[state]
