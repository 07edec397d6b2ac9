import { expect, it } from 'vitest'
import { chartPoints } from './chartPoints'

const movement = (after: number) => ({ date: '2024-03-07 08:00:00', name: '借阅支出', amount: 5, after })

it.each([
  [[], []],
  [
    [3, 2, 1],
    [0, 1, 2, 3],
  ],
  [
    [8, 7, 6, 5, 4, 3, 2, 1],
    [1, 2, 3, 4, 5, 6, 7, 8],
  ],
])('draws %j oldest first, from 0 when they are few', (balances, values) =>
  expect(chartPoints('余额', balances.map(movement)).map(({ value }) => value)).toEqual(values),
)

it('draws an overdraft at 0 and tells its amount', () =>
  expect(chartPoints('余额', [movement(-2)])[1]).toEqual({
    category: '3/7',
    value: 0,
    tooltip: ['3/7', '借阅支出 : 5.00', '余额 : -2.00'],
  }))
