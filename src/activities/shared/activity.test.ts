import { expect, test } from 'vitest'
import { feeText, formatTime } from './activity'

test.each([
  [{ registrationForm: 1 }, ''],
  [{ registrationForm: '1', registrationFeeType: '1' }, '免费'],
  [{ registrationForm: 1, registrationFeeType: 2, registrationFee: '1.005' }, '¥1.01/人'],
  [{ registrationForm: 2, registrationFeeType: 1 }, ''],
  [{ registrationForm: '2', adultFeeType: 1, childFeeType: 2, childFeeAmount: 0 }, '大人免费，小孩¥0.00/人'],
])('fee of %j', (activity, text) => expect(feeText(activity)).toBe(text))

test.each([
  ['2025-03-08 09:05:00', '2025-03-08 11:00:00', '2025-03-08 09:05 至 2025-03-08 11:00'],
  ['2025-03-08 09:05:00', null, '2025年03月08日 周六 09:05'],
  [null, '2025-03-08 11:00:00', ''],
])('time from %s to %s', (start, end, text) => expect(formatTime(start, end)).toBe(text))
