import { numadd, numsub, type Amount } from '@/foundation/money'

export const sum = (amounts: Amount[]) => Number(numadd(0, 0, ...amounts))

/** The first amount less the others, never below 0. */
export const less = (amount: Amount, ...others: Amount[]) => Math.max(0, Number(numsub(amount, 0, ...others)))
