import { numadd, numsub, onefixed, type Amount } from '@/foundation/money'

export interface Finance {
  remaining?: Amount
  donation?: Amount
  deposit?: Amount
  shareBean?: Amount
}

const orZero = (amount: Amount) => Number(amount) || 0

/** Follows and fans: 12,345 as "1.2w". */
export const shortCount = (count: Amount) =>
  orZero(count) > 9999 ? `${onefixed(orZero(count) / 10000)}w` : orZero(count)

export const balanceOf = ({ remaining, donation }: Finance) => numadd(orZero(remaining), orZero(donation))

export const freeDeposit = ({ deposit }: Finance, frozen: Amount) => numsub(orZero(deposit), orZero(frozen))

export const pointsOf = (account?: { points?: Amount; pointsLastYear?: Amount } | null) =>
  Number(numadd(orZero(account?.points), orZero(account?.pointsLastYear)))
