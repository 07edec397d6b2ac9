import { expect, it } from 'vitest'
import { sum } from '../framework/amounts'
import type { Db } from '../framework/records'
import { createLocalServer } from '../index'
import { financeOf } from '../records/users'
import {
  addDeposit,
  addToBalance,
  balanceOf,
  isOutgoing,
  recharge,
  refundDeposit,
  takeBeans,
  takeFromBalance,
  withdraw,
} from './ledger'

function expectAgreement(db: Db) {
  for (const { userId, shareBean, deposit } of db.finances) {
    let balance = 0
    for (const { move, amount, remaining } of db.ledger.filter(({ ownerId }) => ownerId === userId)) {
      balance = sum([balance, isOutgoing(move) ? -amount : amount])
      expect(remaining, userId).toBe(balance)
      expect(remaining, userId).toBeGreaterThanOrEqual(0)
    }
    expect(balance, userId).toBe(balanceOf(db, userId))
    const beans = db.beanMovements.filter((row) => row.userId === userId)
    expect(sum(beans.map(({ type, amount }) => (type === 3 ? -amount : amount))), userId).toBe(shareBean)
    const deposits = db.depositRecords.filter((row) => row.userId === userId)
    expect(
      sum(deposits.map(({ financeType, amount }) => (financeType === 1 ? amount : -amount))),
      userId,
    ).toBe(deposit)
  }
}

it('keeps every account and its history in agreement, from the seeds on', () => {
  const { db } = createLocalServer({ log: false })
  expectAgreement(db)

  recharge(db, 'U1001', 100, 20)
  takeFromBalance(db, 'U1001', 230.1, { kind: 'newBook' })
  addToBalance(db, 'U1001', 0.2, { kind: 'share' })
  addDeposit(db, 'U1001', 20, 2)
  refundDeposit(db, 'U1001', 20, '3')
  withdraw(db, 'U1001', 10)
  takeBeans(db, 'U1001', 60, '抵扣')
  expect(() => takeFromBalance(db, 'U1001', 28.61, { kind: 'tip' })).toThrow('余额不足')
  expect(balanceOf(db, 'U1001')).toBe(28.6)
  expectAgreement(db)
})

it('pays out incomes only', () => {
  const { db } = createLocalServer({ log: false })
  Object.assign(financeOf(db, 'U1001'), { withdrawal: 0, alreadyWithdrawal: 0 })
  recharge(db, 'U1001', 100)
  expect(() => withdraw(db, 'U1001', 1)).toThrow('超出可提现余额')
})
