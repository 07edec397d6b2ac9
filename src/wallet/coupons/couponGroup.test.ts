import { expect, test } from 'vitest'
import { isSoldOut } from './couponGroup'

test.each([
  [10, 7, false],
  [10, 8, true],
  ['10', '8', true],
  [2, null, true],
  [null, 8, false],
])('three coupons of %s, with %s taken: sold out %s', (total, userGetCount, soldOut) => {
  expect(isSoldOut({ id: '1', amount: 3, total, userGetCount })).toBe(soldOut)
})
