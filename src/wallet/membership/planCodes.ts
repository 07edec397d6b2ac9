import type { Code } from '@/foundation/status/orderStates'

/** The two memberships. */
export const svip = 1
export const vip = 2

export const typeName = (vipType: Code) => (Number(vipType) === svip ? 'SVIP' : 'VIP')

/** How long a plan runs. */
export const planTypes = { quarter: 1, halfYear: 2, year: 3, month: 4 } as const

export const isMonthCard = ({ type }: { type?: Code }) => Number(type) === planTypes.month
export const isYearCard = ({ type }: { type?: Code }) => Number(type) === planTypes.year
