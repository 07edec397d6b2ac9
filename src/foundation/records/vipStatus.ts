/** Whether a user has a membership. */
export const vipStatus = { never: 1, running: 2, lapsed: 3 } as const

type Vip = { vipStatus?: string | number | null } | null | undefined

export const neverHadVip = (user: Vip) => Number(user?.vipStatus) === vipStatus.never
/** As the server says it; `isMember` also looks at the date. */
export const hasVip = (user: Vip) => Number(user?.vipStatus) === vipStatus.running
export const hadVip = (user: Vip) => Number(user?.vipStatus) === vipStatus.lapsed
