// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { preloadAfter } from './preload'
import { registerPages } from './routeTable'

test('likely pages are fetched once, after the first screen and never during a scroll', async () => {
  vi.useFakeTimers()
  const book = vi.fn(() => Promise.reject(new Error('offline')))
  const search = vi.fn(async () => ({ default: {} }))
  registerPages({ 'pageshome/pages/bookDetails': book, 'pageshome/pages/searchEntry': search })

  preloadAfter('pages/index/index')
  await vi.advanceTimersByTimeAsync(900)
  for (let turn = 0; turn < 20; turn++) {
    document.body.dispatchEvent(new Event('scroll'))
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(book).not.toHaveBeenCalled()

  await vi.advanceTimersByTimeAsync(1000)
  preloadAfter('pageshome/pages/findBooks')
  await vi.advanceTimersByTimeAsync(3000)
  expect([book, search].map(({ mock }) => mock.calls.length)).toEqual([1, 1])
  vi.useRealTimers()
})
