import { expect, test, vi } from 'vitest'
import { isOnSale, totalOf } from './cardSeries'

test('a face value is sold until its end, and without one for ever', () => {
  vi.useFakeTimers({ now: new Date(2024, 4, 1, 20) })
  const ends = ['2024-05-01 19:59:59', '2024-05-01 20:00:00', '2024-05-01 20:00:01', '', null]
  expect(ends.map((endTime) => isOnSale({ id: '1', endTime }))).toEqual([false, false, true, true, true])
  vi.useRealTimers()
})

test.each([
  [3, 1, '148.60'],
  [0, 0, '0.00'],
])('%i cards at 19.9 and %i at 88.90 cost %s', (first, second, total) => {
  const values = [
    { id: '1', cardFee: 19.9, amount: first },
    { id: '2', cardFee: '88.90', amount: second },
  ]
  expect(totalOf(values)).toBe(total)
})
