import { afterEach, expect, it, vi } from 'vitest'
import { rangeOf } from './statistics'

afterEach(() => void vi.useRealTimers())

it.each([
  ['2025/01/15', 0, '2025-01-01', '2025-01-15'],
  ['2025/01/15', 1, '2024-12-01', '2024-12-31'],
  ['2024/03/31', 1, '2024-02-01', '2024-02-29'],
  ['2025/01/15', 2, '2025-1-1', '2025-01-15'],
  ['2025/01/15', 3, '2024-1-1', '2024-12-31'],
  ['2025/01/15', 4, '2025-01-15', '2025-01-15'],
])('on %s period %i runs from %s to %s', (today, period, startTime, endTime) => {
  vi.setSystemTime(today)
  expect(rangeOf(period)).toEqual({ startTime, endTime })
})
