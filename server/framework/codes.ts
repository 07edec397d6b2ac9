import type { Code } from '@/foundation/status/orderStates'

/** Most switches of the records, and of the requests that set them, say 1 for yes and 2 for no. */
export const yes = 1 as const
export const no = 2 as const

export const isYes = (code: Code) => Number(code) === yes
