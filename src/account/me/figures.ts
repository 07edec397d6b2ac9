import { numsub, onefixed, orZero, type Amount } from '@/foundation/money'
import { type UserFinance } from '@/foundation/records/finance'

/** Follows and fans: 12,345 as "1.2w". */
export const shortCount = (count: Amount) =>
  orZero(count) > 9999 ? `${onefixed(orZero(count) / 10000)}w` : orZero(count)

export const freeDeposit = ({ deposit }: UserFinance, frozen: Amount) =>
  numsub(orZero(deposit), orZero(frozen))
