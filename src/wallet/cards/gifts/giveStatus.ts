import type { Code } from '@/foundation/status/orderStates'

export const giveStatus = { waiting: 1, received: 2, cancelled: 3 } as const

export const isWaiting = ({ status }: { status?: Code }) => Number(status) === giveStatus.waiting
