// Every change of a user's balance, beans and deposit goes through here. Amounts are yuan.
import { less, sum } from '../framework/amounts'
import type { Db } from '../framework/records'
import { refuse } from '../framework/routes'
import { financeOf } from '../records/users'

export function balanceOf(db: Db, userId: string) {
  const { remaining, donation } = financeOf(db, userId)
  return sum([remaining, donation])
}

export function addToBalance(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.remaining = sum([finance.remaining, amount])
}

/** The user's own money is spent before what was given to them. */
export function takeFromBalance(db: Db, userId: string, amount: number) {
  if (!amount) return
  if (balanceOf(db, userId) < amount) refuse('余额不足，请充值或选择其他支付方式')
  const finance = financeOf(db, userId)
  const own = Math.min(Math.max(0, finance.remaining), amount)
  finance.remaining = sum([finance.remaining, -own])
  finance.donation = less(finance.donation, less(amount, own))
}

export function addBeans(db: Db, userId: string, count: number) {
  financeOf(db, userId).shareBean += count
}

export function takeBeans(db: Db, userId: string, count: number) {
  if (financeOf(db, userId).shareBean < count) refuse('享豆不足')
  addBeans(db, userId, -count)
}

export function addDeposit(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.deposit = sum([finance.deposit, amount])
}

export function freezeDeposit(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.depositFrozen = sum([finance.depositFrozen, amount])
}

/** The deposit stays in the account, free for the next loan or to be paid out. */
export function unfreezeDeposit(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.depositFrozen = less(finance.depositFrozen, amount)
}
