import { expect, test } from 'vitest'
import { boundedWeight, freightOf, subsidyOf } from './estimates'

test.each([
  ['0.5', 0, '12.00', 9.6],
  ['1.3', 0.6, '12.60', 10.08],
  ['30', 58, '70.00', 56],
  ['31', '61.00', '73.00', 58.4],
  ['100', '268.00', '280.00', 224],
])('the freight of %s kg', (weight, additional, total, discounted) =>
  expect(freightOf(weight, 0.8)).toEqual({ additional, total, discounted }),
)

test('what is unknown is not computed', () => {
  expect(freightOf('1..2', 0.8)).toBeUndefined()
  expect(freightOf('2', NaN)).toMatchObject({ total: '14.00', discounted: undefined })
})

test('a typed weight is kept within its bounds', () =>
  expect(['', '0', '150', '2.5', 'x'].map(boundedWeight)).toEqual(['0.1', '0.1', '100', '2.5', 'x']))

test('the subsidy is exact', () => {
  const parameters = { shBookConstructionSubsidyPage: '60', shShareBookItemAveragePage: '42' }
  expect(subsidyOf({ ...parameters, shBookConstructionSubsidyMoney: '1.1' }, 3)).toBe(2.31)
})
