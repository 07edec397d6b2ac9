import type { Code } from '@/foundation/status/orderStates'

export const storeLoanStatus = { running: 1, finished: 2 } as const

export const isRunning = ({ status }: { status?: Code }) => Number(status) === storeLoanStatus.running
