import { expect, test, vi } from 'vitest'
import { notice, showToast } from '@/runtime/overlays'
import { underway } from './underway'

test('the reason why one of several requests was refused stands before the loading overlay', async () => {
  vi.useFakeTimers()
  let answer = () => {}
  const others = underway(new Promise<void>((resolve) => (answer = resolve)))
  vi.advanceTimersByTime(100)
  showToast('系统繁忙')
  vi.advanceTimersByTime(1400)
  expect(notice.value?.text).toBe('系统繁忙')
  vi.advanceTimersByTime(500)
  expect(notice.value?.text).toBe('加载中')
  answer()
  await others
  expect(notice.value).toBeUndefined()
})
