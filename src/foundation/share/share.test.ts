import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { share } from '@/phone/sharing'
import { showToast } from '@/runtime/overlays'
import { post } from '../request'
import { appShare } from './appShare'
import { prepareTimelineImage, timelineShareImageMixin, TIMELINE_SHARE_FALLBACK as fallback } from './share'

const pictureInfo = vi.hoisted(() => vi.fn())
vi.mock('@/phone/pictures', () => ({ pictureInfo }))
vi.mock('@/phone/sharing', () => ({ share: vi.fn() }))
vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn() }))
vi.mock('@/runtime/pages', () => ({ pageShareContent: vi.fn() }))
vi.mock('../request', () => ({
  post: vi.fn(async () => undefined),
  inPassing: (work: () => unknown) => work(),
}))

beforeEach(() => {
  vi.useFakeTimers()
  pictureInfo.mockReset()
})
afterEach(() => vi.useRealTimers())

test.each([
  ['a local copy', { path: 'blob:a#picture.png', type: 'PNG' }, 'blob:a#picture.png'],
  ['a file of the phone', { path: 'http://tmp/a.jpg', type: '' }, 'http://tmp/a.jpg'],
  ['a kind that the timeline refuses', { path: 'blob:a', type: 'gif' }, fallback],
  ['a picture that stayed remote', { path: 'HTTPS://tmp/a.jpg', type: 'jpg' }, fallback],
  ['no answer', undefined, fallback],
])('the timeline gets %s', async (_, info, expected) => {
  pictureInfo.mockResolvedValue(info)
  expect(await prepareTimelineImage('https://host/a')).toBe(expected)
  expect(vi.getTimerCount()).toBe(0)
})

test('nobody waits longer than 8 seconds, and the own picture needs no look', async () => {
  pictureInfo.mockReturnValue(new Promise(() => {}))
  const path = prepareTimelineImage('https://host/slow')
  await vi.advanceTimersByTimeAsync(8000)
  expect(await path).toBe(fallback)
  expect(await prepareTimelineImage(fallback)).toBe(fallback)
  expect(pictureInfo).toHaveBeenCalledOnce()
})

test('of two pictures in quick succession the later one stays', async () => {
  const answers: Record<string, (info: object) => void> = {}
  pictureInfo.mockImplementation((address: string) => new Promise((resolve) => (answers[address] = resolve)))
  const address = ref('first')
  const scope = effectScope()
  const { timelineShareImagePath: path } = scope.run(() => timelineShareImageMixin(() => address.value))!
  address.value = 'second'
  await nextTick()
  answers.second!({ path: 'blob:second', type: 'png' })
  await vi.advanceTimersByTimeAsync(0)
  answers.first!({ path: 'blob:first', type: 'png' })
  await vi.advanceTimersByTimeAsync(0)
  expect(path.value).toBe('blob:second')

  address.value = 'third'
  await nextTick()
  scope.stop()
  answers.third!({ path: 'blob:third', type: 'png' })
  await vi.advanceTimersByTimeAsync(0)
  expect(path.value).toBe(fallback)
})

test.each([
  ['sent', true, 1, 0],
  ['failed', false, 0, 1],
  ['left unanswered by who stays in WeChat', undefined, 0, 0],
])('a share that is %s', async (_, answer, reports, toasts) => {
  vi.mocked(post).mockClear()
  vi.mocked(showToast).mockClear()
  vi.mocked(share).mockResolvedValue(answer)
  await appShare(2, '', 'blob:card')
  expect(post).toHaveBeenCalledTimes(reports)
  expect(showToast).toHaveBeenCalledTimes(toasts)
})
