import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { currentPosition, isPosition, NO_PERMISSION } from './position'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const never = Infinity
test.each([
  // When the exact and the coarser fix come, whether the system still asks; when which of them is taken.
  ['the exact position', 1000, never, 'granted', 1000, 'exact'],
  ['a coarser one indoors', never, 500, 'granted', 5500, 'coarser'],
  ['the exact one, though late', 7000, never, 'granted', 7000, 'exact'],
  ['no second question while the first is open', 9000, 0, 'prompt', 9000, 'exact'],
  ['nothing', never, never, 'granted', 10_000, 3],
  ['a refusal at once', -1, 0, 'denied', 0, NO_PERMISSION],
] as const)('the phone gives %s', async (_, exact, coarser, state, after, expected) => {
  const getCurrentPosition = (
    found: (position: object) => void,
    fail: (error: object) => void,
    { enableHighAccuracy, timeout }: Required<PositionOptions>,
  ) => {
    const delay = enableHighAccuracy ? exact : coarser
    if (delay < 0) return fail({ code: 1, message: '' })
    if (delay > timeout) return setTimeout(fail, timeout, { code: 3, message: '' })
    setTimeout(found, delay, { coords: { latitude: 0, longitude: 0, altitude: enableHighAccuracy ? 1 : 2 } })
  }
  vi.stubGlobal('navigator', {
    geolocation: { getCurrentPosition },
    permissions: { query: async () => ({ state }) },
  })
  const start = Date.now()
  const asked = currentPosition().then((answer) => ({ answer, after: Date.now() - start }))
  await vi.advanceTimersByTimeAsync(20_000)
  const { answer, after: taken } = await asked
  expect(taken).toBe(after)
  expect(isPosition(answer) ? ['', 'exact', 'coarser'][answer.altitude] : answer.code).toBe(expected)
})
