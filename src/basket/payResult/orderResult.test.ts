import { expect, test } from 'vitest'
import { loans, nextSteps, purchases, resultOf, type ResultOrder } from './orderResult'

test.each([
  ['an unpaid loan', loans, '1', false, 'pending'],
  ['one that WeChat has been paid for before it knows', loans, 1, true, 'success'],
  ['a loan on its way to the reader', loans, 3, false, 'success'],
  ['one of which some books were found', loans, 27, false, 'success'],
  ['a cancelled loan', loans, 11, true, 'failed'],
  ['a loan without books', loans, 12, false, 'failed'],
  ['a purchase that is being prepared', purchases, 3, false, 'success'],
  ['one of which some copies were found', purchases, 11, false, 'success'],
  ['a cancelled purchase', purchases, 9, false, 'failed'],
] as const)('%s', (_name, kind, status, paid, result) => {
  expect(resultOf(kind, { status }, paid)).toBe(result)
})

test.each([
  [{ collectType: '1', transDistributionType: 2 }, false, 'take'],
  [{ collectType: 1, transDistributionType: '1' }, false, 'wait'],
  [{ collectType: 2, transDistributionType: 1 }, false, 'done'],
  [{ collectType: 1, transDistributionType: 2 }, true, 'done'],
])('what follows on %j', (order, isScanBook, next) => {
  expect(nextSteps(order as ResultOrder, isScanBook)).toBe(next)
})
