import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { noReply, postJson } from '@/foundation/request'
import { clearStorage, getStorage } from '@/phone/storage'
import { countdown, minutesRead } from './countdown'
import { stopwatch } from './stopwatch'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), postJson: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.resetAllMocks()
  clearStorage()
})
afterEach(() => vi.useRealTimers())

test('the minutes of a count-down', () => {
  expect([0, 30, 620, 640, 1500].map(minutesRead)).toEqual([0, 2, 11, 12, 25])
})

test.each([
  ['count-down', countdown, () => countdown.start(5, ['', '']), 'remainingTime', { fixedReadTime: 2 }],
  ['stopwatch', stopwatch, stopwatch.start, 'keepTime', { durationReadTime: 2 }],
] as const)('the %s keeps its count until one report is taken', async (_, timer, start, key, entry) => {
  start()
  vi.advanceTimersByTime(120_000)
  const count = getStorage(key)

  vi.mocked(postJson).mockResolvedValueOnce(noReply)
  await timer.finish()
  vi.advanceTimersByTime(60_000)
  expect(getStorage(key)).toBe(count)

  vi.mocked(postJson).mockResolvedValue({ resultCode: '000000', data: null })
  await Promise.all([timer.finish(), timer.finish()])
  expect(vi.mocked(postJson).mock.calls.map(([, sent]) => sent)).toEqual([entry, entry])
  expect(getStorage(key)).toBeUndefined()
})
