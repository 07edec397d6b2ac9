/** By phone and code, by WeChat or by Apple. */
export const loginTypes = { phone: 1, wechat: 2, apple: 4 } as const
export type LoginType = (typeof loginTypes)[keyof typeof loginTypes]
