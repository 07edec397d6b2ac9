import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { store } from '@/foundation/store'
import { backPage, pageStack, type Page } from '@/runtime/pages'
import { usePublishing } from './usePublishing'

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
    .mockResolvedValueOnce(undefined)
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
