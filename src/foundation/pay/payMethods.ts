/** In some features `other` is a bank transfer or points; as the method of a deposit it says that there is none. */
export const paidBy = { wechat: 1, balance: 2, other: 3 } as const

export type PayMethod = (typeof paidBy)[keyof typeof paidBy]
