import { expect, it } from 'vitest'
import { loanActions, type OrderLoan } from './orderLoan'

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
