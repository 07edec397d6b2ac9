import { expect, test } from 'vitest'
import { canCancel, canPay, totalPayOf } from './orderCard'

test.each([
  [48.1, 8.2, 1, '56.30'],
  ['200.00', 8, '2', '200.00'],
  [48, null, null, '48.00'],
  [null, 8, 1, undefined],
])('cards at %s with freight %s of type %s cost %s', (cardFee, transFee, transFeeType, total) => {
  expect(totalPayOf({ id: '1', cardFee, transFee, transFeeType })).toBe(total)
})

test.each([
  ['1', null, true, true],
  [1, '3', false, true],
  [2, 1, false, true],
  [3, 1, false, false],
  [7, null, false, false],
])('in state %s with method %s: pay %s, cancel %s', (status, payMethod, pay, cancel) => {
  const order = { id: '1', status, payMethod }
  expect([canPay(order), canCancel(order)]).toEqual([pay, cancel])
})
