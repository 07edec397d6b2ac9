import { afterEach, expect, it, vi } from 'vitest'
import type { LoanOrderItem } from './loanOrderItem'
import {
  daysLeft,
  elapsed,
  feiyonhe,
  hasLeft,
  isInStoreLoan,
  isOverdue,
  loanActions,
  loanDays,
  returnBookList,
  type OrderLoan,
} from './orderLoan'

afterEach(() => vi.useRealTimers())

const order = {
  id: '1',
  collectType: '1',
  vipType: 1,
  time: 30,
  renewalsTime: 0,
  warehouseCode: '001',
  combinedWarehouseCode: '001',
} as OrderLoan

it.each<[Partial<OrderLoan>, string]>([
  [{ status: '1' }, 'cancel pay'],
  [{ status: 4 }, 'buyOut renew giveBack'],
  [{ status: 4, vipType: '3', renewalsTime: 10 }, 'giveBack'],
  [{ status: 4, time: 1 }, 'buyOut giveBack'],
  [{ status: '10', compensateFee: '12.00' }, 'payCompensation'],
  [{ status: 10, compensateFee: '0.00' }, ''],
  [{ status: 13, evaluateId: 'PJ1' }, ''],
  [{ status: 20 }, 'cancel take'],
  [{ status: 20, combinedWarehouseCode: '002' }, 'take'],
  [{ status: 20, collectType: 2 }, ''],
  [{ status: 27 }, 'cancel continueWithFound'],
  [{ status: 6 }, ''],
])('offers %j: %s', (given, actions) => {
  expect(loanActions({ ...order, ...given }).join(' ')).toBe(actions)
})

const fees = {
  loanActualFee: '6.10',
  renewalsFee: 1.2,
  transFee: 12,
  overdueFee: 0.8,
  returnOverdueFee: 3,
  couponReadTotalMoney: 2,
  cardTotalMoney: null,
}
const waived = { collectType: 2, transFeeType: '3' }

it.each<[string, string, Partial<OrderLoan>]>([
  ['0.00', 'without any fee', { status: 4 }],
  ['17.30', 'on loan', { ...fees, status: 4 }],
  ['5.30', 'on loan, renewed, with waived freight', { ...fees, ...waived, status: 4 }],
  ['18.10', 'with something due from the return', { ...fees, status: 17 }],
  ['21.10', 'done', { ...fees, status: '13' }],
  ['9.10', 'done, with waived freight', { ...fees, ...waived, status: 13 }],
  ['0.00', 'reduced below nothing', { status: 4, loanActualFee: 2, cancelItemFee: 5 }],
  ['0.00', 'free in the house', { ...fees, status: 4, freeLoanFeeType: '2' }],
])('costs %s: %s', (sum, _case, given) => {
  expect(feiyonhe({ ...order, ...given })).toBe(sum)
})

it('counts the days of a loan', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 10, 12) })
  const until = (deadline: string) => ({ ...order, status: 4, deadline })
  const running = until('2026-12-25 11:00:00')
  expect([daysLeft(running), isOverdue(running), elapsed(running)]).toEqual([14, false, 16 / 30])
  const last = until('2026-12-10 18:00:00')
  expect([daysLeft(last), isOverdue(last)]).toEqual([0, false])
  expect(isOverdue(until('2026-12-10 11:59:00'))).toBe(true)
  expect(isOverdue({ ...until('2026-12-10 11:59:00'), status: 7 })).toBe(false)
})

it.each<[number, boolean, Partial<OrderLoan>]>([
  [1, true, {}],
  [2, true, { deadline: '2026-12-11 11:30:00' }],
  [2, true, { deadline: '2026-12-12 10:59:00' }],
  [40, false, { orderTime: '2023-11-24 11:06:49' }],
  [40, false, { deadline: '2026-12-10 09:59:00' }],
  [40, false, { warehouseItemType: 1 }],
])('lasts %i days, read in the pavilion: %s', (days, inStore, given) => {
  const scanned = {
    ...order,
    warehouseItemType: '3',
    renewalsTime: 10,
    orderTime: '2026-12-10 09:58:00',
    finishTime: '2026-12-10 10:00:00',
    deadline: '2026-12-11 10:00:00',
    ...given,
  }
  expect([loanDays(scanned), isInStoreLoan(scanned)]).toEqual([days, inStore])
})

it('hands a return page both forms of each lattice code', () => {
  const { bookList } = returnBookList(order, [{ bookLatticeId: '001-3-1FL' } as LoanOrderItem])
  expect(bookList).toEqual([{ bookLatticeId: '3-1FL', bookLatticeIdy: '001-3-1FL' }])
})

it.each<[OrderLoan['status'], boolean]>([
  [26, true],
  ['25', false],
  [null, false],
  ['', false],
])('an order in state %j has left state 25: %j', (status, left) => {
  expect(hasLeft({ status }, 25)).toBe(left)
})
