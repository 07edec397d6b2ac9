// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { askedOnce } from './askedOnce'

test('calls of one moment share a request, but a slow one does not swallow a later reload', () => {
  vi.useFakeTimers()
  const ask = vi.fn(() => new Promise(() => {}))
  const load = askedOnce(ask)
  void load()
  void load()
  expect(ask).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(3000)
  void load()
  expect(ask).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
