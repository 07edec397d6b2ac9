import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ruleLines, validity, type Coupon } from './coupon'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 1, 20) }))
afterEach(() => void vi.useRealTimers())

const coupon = (given: Partial<Coupon>): Coupon => ({
  couponId: 'C1',
  name: '阅读券',
  availableStatus: 1,
  usageAmountRange: 1,
  limitSmall: 3,
  startTime: '2024-04-01 00:00:00',
  ...given,
})

test.each([
  ['2024-05-01 21:30:00', 1, '今日21:30到期'],
  ['2024-05-02 09:05:00', 1, '有效期至2024-05-02 09:05'],
  ['2024-06-01 00:00:00', 2, '2024-04-01 00:00至2024-06-01 00:00'],
])('a coupon that ends %s, usable %i', (endTime, availableStatus, text) => {
  expect(validity(coupon({ endTime, availableStatus }))).toBe(text)
})

test('a coupon without an end is not said to end today', () => {
  expect(validity(coupon({ endTime: null }))).toBe('')
})

test('rules stand on lines of their own', () => {
  expect(ruleLines(coupon({ ruleRemark: '1.每单一张\r\n2.限借阅（不含运费）\n3.不兑现' }))).toEqual([
    '1.每单一张',
    '2.限借阅（不含运费）',
    '3.不兑现',
  ])
  expect(ruleLines(coupon({ ruleRemark: null }))).toEqual([])
})
