import { numadd, orZero, sumDown, type Amount } from '../money'
import { getData, success, type Fields } from '../request'

/** The money account of a user or an organisation, in yuan. */
export interface UserFinance {
  /** The balance, and what has been given besides; both can be spent. */
  remaining?: Amount
  donation?: Amount
  /** 100 to one yuan */
  shareBean?: Amount
  deposit?: Amount
  /** All that may be withdrawn so far, and the part of it that has been. */
  withdrawal?: Amount
  alreadyWithdrawal?: Amount
  /** Of an organisation: above 0 when last month's deduction failed. */
  arrearsMoney?: Amount
}

/** An overdrawn account has a negative `remaining`, which the donation must cover first. */
export const spendable = ({ remaining, donation }: UserFinance) => numadd(orZero(remaining), orZero(donation))

export function withdrawable({ remaining, donation, withdrawal, alreadyWithdrawal }: UserFinance) {
  const entitled = sumDown(orZero(withdrawal), -orZero(alreadyWithdrawal))
  return Math.max(0, Math.min(entitled, sumDown(orZero(remaining), orZero(donation))))
}

/**
 * The user's own account, or with "organization" that of the current organisation. A personal request never carries
 * an organisation, even when one is left in storage.
 */
export function moneyAccount(mode?: string) {
  const organization = mode === 'organization'
  const flag = organization ? undefined : ('organizeNo' as const)
  const path = (operation: string) =>
    `/client/${organization ? 'userOrganizeFinance' : 'userFinance'}/${operation}`
  const ask = <T>(operation: string, fields: Fields = {}) => getData<T>(path(operation), fields, flag)

  /** Nothing when it could not be read. */
  async function read(): Promise<UserFinance | undefined> {
    const reply = await ask<UserFinance>('query')
    return success(reply) ? (reply.data ?? {}) : undefined
  }

  return { organization, flag, path, ask, read }
}
