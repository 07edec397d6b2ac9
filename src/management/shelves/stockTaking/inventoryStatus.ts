import type { Code } from '@/foundation/status/orderStates'

/** Of a stock-taking run. */
export const runStatus = { running: 1, finished: 2 } as const

export const isRunning = ({ status }: { status?: Code }) => Number(status) === runStatus.running
export const isFinished = ({ status }: { status?: Code }) => Number(status) === runStatus.finished

/** Of a lattice during a run. */
export const inventoryStatus = { toCount: 1, counted: 2 } as const
