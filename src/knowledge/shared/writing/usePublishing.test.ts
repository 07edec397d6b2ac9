import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getData, noReply } from '@/foundation/request'
import { store } from '@/foundation/store'
import { backPage, pageStack, type Page } from '@/runtime/pages'
import { isLostPost, usePublishing } from './usePublishing'

const writer = vi.hoisted(() => ({ route: 'writer' }) as unknown as Page)

vi.mock('@/runtime/pages', async () => {
  const stack = (await import('vue')).shallowReactive<Page[]>([])
  return { pageStack: stack, topPage: () => stack.at(-1), usePage: () => writer, backPage: vi.fn(() => true) }
})
vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))

const stack = pageStack as Page[]
const save = vi.fn(async () => ({ resultCode: '000000', data: { id: 'BN1' } }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  stack.splice(0, Infinity, {} as Page, {} as Page, writer)
})
afterEach(() => vi.useRealTimers())

test('after a failed prize binding the next tap binds again and saves nothing', async () => {
  store.setValue('freezhis', { prizeId: 'P1', taskType: 4 })
  vi.mocked(getData)
    .mockResolvedValueOnce(noReply)
    .mockResolvedValueOnce({ resultCode: '000000', data: null })
  const { publish } = usePublishing({ from: 'freeCenter' })
  void publish(save)
  await vi.runAllTimersAsync()
  expect(backPage).not.toHaveBeenCalled()
  await publish(save)
  expect(save).toHaveBeenCalledOnce()
  expect(getData).toHaveBeenLastCalledWith(expect.any(String), { prizeId: 'P1', taskType: 4, taskId: 'BN1' })
  expect(backPage).toHaveBeenCalledOnce()
})

test.each([
  ['stays', () => {}, [[2]]],
  ['goes back at once', () => stack.pop(), []],
])('a writer opened from the search whose user %s', async (_, act, closed) => {
  const { publish } = usePublishing({ from: 'search', firstType: 'notes' })
  void publish(save)
  await vi.advanceTimersByTimeAsync(500)
  void publish(save)
  act()
  await vi.runAllTimersAsync()
  expect(save).toHaveBeenCalledOnce()
  expect(store.firstType).toBe('notes')
  expect(vi.mocked(backPage).mock.calls).toEqual(closed)
})

const sentAt = new Date(2026, 4, 1, 12).getTime()
const sent = { categoryId: 'BJ1', title: '', comment: '窗边的书', imageId: 'a,b' }

test.each([
  ['the same post', { ...sent, updateTime: '2026-05-01 12:00:03' }, true],
  ['one without the fields that were sent empty', { comment: '窗边的书 ', imageId: 'a,b' }, true],
  ['one by a clock that is late', { ...sent, createTime: '2026-05-01 11:55:00' }, true],
  ['an older post with the same words', { ...sent, updateTime: '2026-04-30 12:00:00' }, false],
  ['other pictures with the same words', { ...sent, imageId: 'a', updateTime: '2026-05-01 12:00:03' }, false],
  [
    'another book in the same words',
    { ...sent, categoryId: 'BJ2', updateTime: '2026-05-01 12:00:03' },
    false,
  ],
  ['another text', { ...sent, comment: '窗边', updateTime: '2026-05-01 12:00:03' }, false],
])('takes for the lost post: %s', (_, row, expected) => expect(isLostPost(row, sent, sentAt)).toBe(expected))
