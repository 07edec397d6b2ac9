/**
 * Every change of a balance, of beans and of a deposit goes through here and leaves a row in its history. Amounts
 * are yuan. `ownerId` is a user's or an organisation's id; a movement of 0 is no movement.
 *
 *   takeFromBalance(db, userId, 12, { kind: 'newBook', orderId })     an expense (`pay` does this for a bill)
 *   addToBalance(db, userId, 3.5, { kind: 'share', orderId })         an income, which may be withdrawn
 *   refundToBalance(db, userId, 12, { kind: 'newBook', orderId })     money that comes back
 *   addBeans(db, userId, 30, '共享图书被借阅')
 */
import { paidBy } from '@/foundation/pay/payMethods'
import { depositStatus, depositTypes } from '@/wallet/deposit/depositCodes'
import { movementStatus } from '@/wallet/movement'
import { less, sum } from '../framework/amounts'
import { orderNumber } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { financeOf } from '../records/users'

declare module '../framework/records' {
  interface Db {
    /** All three oldest first. */
    ledger: LedgerRow[]
    beanMovements: BeanMovement[]
    depositRecords: DepositRecord[]
  }
}

/** The businesses that move money, with their `orderType` in a user's and in an organisation's ledger. */
export const kinds = {
  loan: [1, 0],
  share: [2, 1],
  compensation: [3, 4],
  recharge: [4, 8],
  withdrawal: [5, 2],
  deposit: [6, 0],
  /** Disposal of rejected shared copies. */
  handling: [7, 3],
  bonus: [8, 9],
  /** A payment that belongs to no order any more. */
  refund: [9, 0],
  couponPackage: [10, 0],
  newBook: [11, 0],
  readingCard: [12, 0],
  membership: [13, 6],
  note: [14, 0],
  usedBook: [15, 5],
  tip: [16, 0],
  storeLoan: [17, 0],
  pavilionProfit: [18, 10],
  activity: [19, 11],
  mall: [20, 0],
  pavilionFee: [0, 7],
} as const

/** The ways in which a balance moves, with their `type` in a user's and in an organisation's ledger. */
export const moves = {
  depositPaid: [1, 1],
  depositBack: [2, 3],
  expense: [3, 1],
  income: [4, 2],
  recharge: [5, 4],
  withdrawal: [6, 6],
  bonus: [7, 5],
  refund: [8, 3],
} as const

export type Move = keyof typeof moves

/** What names an entry besides its business. */
export const nameTypes = { couponPackage: 1, shareFreight: 2, subsidy: 3, own: 4 } as const

/** What a movement is for. */
export interface About {
  kind: keyof typeof kinds
  orderId?: string
  /** A name of its own, for an income or a share expense. */
  name?: string
  /** See `nameTypes`. */
  nameType?: 2 | 3
}

export interface LedgerRow extends About {
  id: string
  ownerId: string
  date: string
  move: Move
  amount: number
  /** The balance afterwards. */
  remaining: number
  /** See `movementStatus`. */
  status: 1 | 4
}

export const beanTypes = { spent: 3, received: 4 } as const

interface BeanMovement {
  id: string
  userId: string
  name: string
  date: string
  /** See `beanTypes`. */
  type: 3 | 4
  amount: number
  status: 1 | 4
}

/** How a deposit was paid, and goes back. */
export const depositWays = { wechat: '1', balance: '3' } as const

export interface DepositRecord {
  id: string
  userId: string
  createTime: string
  amount: number
  /** See `depositTypes`. */
  financeType: 1 | 2 | 3
  payType: (typeof depositWays)[keyof typeof depositWays]
  /** See `depositStatus`. */
  status: 0 | 1 | 2
  depositRemaining: number
  orderId: string
}

records('ledger', () => [])
records('beanMovements', () => [])
records('depositRecords', () => [])

export const isOutgoing = (move: Move) => ['depositPaid', 'expense', 'withdrawal'].includes(move)

export function balanceOf(db: Db, ownerId: string) {
  const { remaining, donation } = financeOf(db, ownerId)
  return sum([remaining, donation])
}

function book(db: Db, ownerId: string, move: Move, amount: number, about: About) {
  if (!amount) return
  if (!(amount > 0)) throw new Error(`no amount to book: ${amount}`)
  const finance = financeOf(db, ownerId)
  if (isOutgoing(move)) {
    if (balanceOf(db, ownerId) < amount) refuse('余额不足，请充值或选择其他支付方式')
    // The user's own money is spent before what was given to them.
    const own = Math.min(Math.max(0, finance.remaining), amount)
    finance.remaining = sum([finance.remaining, -own])
    finance.donation = less(finance.donation, less(amount, own))
  } else if (move === 'bonus' || about?.nameType === nameTypes.subsidy) {
    finance.donation = sum([finance.donation, amount])
  } else {
    finance.remaining = sum([finance.remaining, amount])
    if (move === 'income') finance.withdrawal = sum([finance.withdrawal, amount])
  }
  const row: LedgerRow = {
    ...about,
    id: orderNumber(),
    ownerId,
    date: timeText(),
    move,
    amount,
    remaining: balanceOf(db, ownerId),
    status: move === 'withdrawal' ? movementStatus.processing : movementStatus.done,
  }
  db.ledger.push(row)
  return row
}

export const takeFromBalance = (db: Db, ownerId: string, amount: number, about: About) =>
  book(db, ownerId, 'expense', amount, about)

export const addToBalance = (db: Db, ownerId: string, amount: number, about: About) =>
  book(db, ownerId, 'income', amount, about)

export const refundToBalance = (db: Db, ownerId: string, amount: number, about: About) =>
  book(db, ownerId, 'refund', amount, about)

/** A campaign's book subsidy: it can be spent, but not withdrawn. */
export const addSubsidy = (db: Db, userId: string, amount: number) =>
  book(db, userId, 'income', amount, { kind: 'activity', nameType: nameTypes.subsidy })

export function recharge(db: Db, ownerId: string, amount: number, present = 0) {
  book(db, ownerId, 'recharge', amount, { kind: 'recharge' })
  book(db, ownerId, 'bonus', present, { kind: 'bonus' })
}

export function withdraw(db: Db, ownerId: string, amount: number) {
  const finance = financeOf(db, ownerId)
  if (amount > less(finance.withdrawal, finance.alreadyWithdrawal)) refuse('超出可提现余额')
  const row = book(db, ownerId, 'withdrawal', amount, { kind: 'withdrawal' })
  finance.alreadyWithdrawal = sum([finance.alreadyWithdrawal, amount])
  return row
}

function bookBeans(db: Db, userId: string, way: keyof typeof beanTypes, amount: number, name: string) {
  if (!amount) return
  financeOf(db, userId).shareBean += way === 'spent' ? -amount : amount
  db.beanMovements.push({
    id: orderNumber(),
    userId,
    name,
    date: timeText(),
    type: beanTypes[way],
    amount,
    status: movementStatus.done,
  })
}

/** `name` is what the user reads in the bean history. */
export const addBeans = (db: Db, userId: string, count: number, name: string) =>
  bookBeans(db, userId, 'received', count, name)

export function takeBeans(db: Db, userId: string, count: number, name: string) {
  if (financeOf(db, userId).shareBean < count) refuse('享豆不足')
  bookBeans(db, userId, 'spent', count, name)
}

function bookDeposit(
  db: Db,
  userId: string,
  given: Pick<DepositRecord, 'financeType' | 'amount' | 'payType'> & { id?: string; orderId?: string },
) {
  const { financeType, amount, id = orderNumber(), orderId = '' } = given
  if (!amount) return
  const finance = financeOf(db, userId)
  const isPaidIn = financeType === depositTypes.paid
  finance.deposit = isPaidIn ? sum([finance.deposit, amount]) : less(finance.deposit, amount)
  const after = { createTime: timeText(), depositRemaining: finance.deposit }
  db.depositRecords.push({ ...given, ...after, id, orderId, userId, status: depositStatus.refundable })
}

/**
 * Paid in through WeChat or from the balance, where the ledger's row has the same id. With an `orderId` it was paid for
 * that loan and goes back with it.
 */
export function addDeposit(
  db: Db,
  userId: string,
  amount: number,
  payMethod: number = paidBy.wechat,
  orderId?: string,
) {
  const byBalance = payMethod === paidBy.balance
  const row = byBalance ? book(db, userId, 'depositPaid', amount, { kind: 'deposit' }) : undefined
  const payType = row ? depositWays.balance : depositWays.wechat
  bookDeposit(db, userId, { id: row?.id, financeType: depositTypes.paid, amount, payType, orderId })
}

/** Pays a deposit back the way it came. */
export function refundDeposit(db: Db, userId: string, amount: number, payType: DepositRecord['payType']) {
  const toBalance = payType === depositWays.balance
  const row = toBalance ? book(db, userId, 'depositBack', amount, { kind: 'deposit' }) : undefined
  bookDeposit(db, userId, { id: row?.id, financeType: depositTypes.refunded, amount, payType })
}

export function freezeDeposit(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.depositFrozen = sum([finance.depositFrozen, amount])
}

/** The deposit is free for the next loan or to be paid out. */
export function unfreezeDeposit(db: Db, userId: string, amount: number) {
  const finance = financeOf(db, userId)
  finance.depositFrozen = less(finance.depositFrozen, amount)
}
