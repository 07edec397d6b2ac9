import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { validity } from './coupon'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2024, 4, 1, 20) }))
afterEach(() => void vi.useRealTimers())

const coupon = { couponId: 'C1', usageAmountRange: 1, limitSmall: 3, startTime: '2024-04-01 00:00:00' }

test.each([
  ['2024-05-01 21:30:00', true, '今日21:30到期'],
  ['2024-05-02 09:05:00', true, '有效期至2024-05-02 09:05'],
  ['2024/06/01 00:00:00', false, '2024-04-01 00:00至2024-06-01 00:00'],
  [null, true, ''],
])('a coupon that ends %s, usable: %s', (endTime, usable, text) => {
  expect(validity({ ...coupon, endTime }, usable)).toBe(text)
})
