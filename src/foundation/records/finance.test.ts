import { expect, it } from 'vitest'
import { spendable, withdrawable } from './finance'

it.each([
  [{ remaining: null, donation: '' }, '0.00'],
  [{ remaining: 10, donation: '2.5' }, '12.50'],
  [{ remaining: -3, donation: 'NAN' }, '-3.00'],
])('can spend %j', (finance, amount) => expect(spendable(finance)).toBe(amount))

it.each([
  [{ withdrawal: 30, alreadyWithdrawal: 10, remaining: 15 }, 15],
  [{ withdrawal: 30, alreadyWithdrawal: 10, remaining: 50 }, 20],
  [{ withdrawal: 4.06, alreadyWithdrawal: 1.01, remaining: 50 }, 3.05],
  [{ withdrawal: 30, remaining: 1.005, donation: 2.004 }, 3],
  [{ withdrawal: 5, alreadyWithdrawal: 10, remaining: 50 }, 0],
  [{}, 0],
])('can withdraw %j', (finance, amount) => expect(withdrawable(finance)).toBe(amount))
