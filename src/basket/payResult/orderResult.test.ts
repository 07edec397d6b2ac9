import { expect, test } from 'vitest'
import { loans, nextSteps, purchases, resultOf, type ResultOrder } from './orderResult'

test.each([
  ['an unpaid loan', loans, '1', undefined, 'pending'],
  ['one that WeChat has been paid for before it knows', loans, 1, 'SUCCESS', 'success'],
  ['one whose payment is still open', loans, 1, 'INITIAL', undefined],
  ['one whose payment has failed', loans, 1, 'FAIL', 'pending'],
  ['one that is paid before WeChat confirms it', loans, 20, 'INITIAL', 'success'],
  ['a paid one without a status', loans, null, 'SUCCESS', 'success'],
  ['one of which nothing is known', loans, null, undefined, undefined],
  ['a loan on its way to the reader', loans, 3, undefined, 'success'],
  ['one of which some books were found', loans, 27, undefined, 'success'],
  ['a cancelled loan', loans, 11, 'SUCCESS', 'failed'],
  ['a loan without books', loans, 12, undefined, 'failed'],
  ['a purchase that is being prepared', purchases, 3, undefined, 'success'],
  ['one of which some copies were found', purchases, 11, undefined, 'success'],
  ['a cancelled purchase', purchases, 9, undefined, 'failed'],
] as const)('%s', (_name, kind, status, payResult, result) => {
  expect(resultOf(kind, { status }, payResult)).toBe(result)
})

test.each([
  [{ collectType: '1', transDistributionType: 2 }, false, 'take'],
  [{ collectType: 1, transDistributionType: '1' }, false, 'wait'],
  [{ collectType: 2, transDistributionType: 1 }, false, 'done'],
  [{ collectType: 1, transDistributionType: 2 }, true, 'done'],
])('what follows on %j', (order, isScanBook, next) => {
  expect(nextSteps(order as ResultOrder, isScanBook)).toBe(next)
})
