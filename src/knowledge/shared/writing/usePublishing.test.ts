import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getData, noReply, postJson } from '@/foundation/request'
import { store } from '@/foundation/store'
import { backPage, pageStack, type Page } from '@/runtime/pages'
import { isLostPost, savePost, usePublishing } from './usePublishing'

const writer = vi.hoisted(() => ({ route: 'writer' }) as unknown as Page)

vi.mock('@/runtime/pages', async () => {
  const stack = (await import('vue')).shallowReactive<Page[]>([])
  return { pageStack: stack, topPage: () => stack.at(-1), usePage: () => writer, backPage: vi.fn(() => true) }
})
vi.mock('@/foundation/request', async (original) => ({
  ...(await original<object>()),
  getData: vi.fn(),
  postJson: vi.fn(),
}))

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

test('whoever leaves while the words are checked has given the post up', async () => {
  vi.mocked(postJson).mockImplementationOnce(async () => {
    stack.pop()
    return { resultCode: '000000', data: [] }
  })
  expect(await usePublishing({}).screened('窗边的书')).toBe(false)
})

test('a post that never arrived is sent again, and no other one of its author passes for it', async () => {
  const added = { resultCode: '000000', data: { id: 'BN2' } }
  vi.mocked(postJson).mockResolvedValueOnce(noReply).mockResolvedValueOnce(added)
  const earlier = [{ id: 'BN1', comment: '门边的书' }]
  vi.mocked(getData).mockResolvedValueOnce({ resultCode: '000000', data: { list: earlier } })
  const publish = () => savePost('bookNote', { comment: '窗边的书' }, undefined)
  await publish()
  expect(await publish()).toEqual(added)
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
