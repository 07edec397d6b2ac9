import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, type BackRule } from './back'

const { stack, store, done } = vi.hoisted(() => ({
  stack: [] as object[],
  store: { indexPage: 3, setIndexPage: (tab: number) => void (store.indexPage = tab) },
  done: [] as string[],
}))
vi.mock('@/phone/storage', () => ({ removeStorage: (key: string) => done.push(`remove ${key}`) }))
vi.mock('../store', () => ({ store }))
vi.mock('@/runtime/pages', () => ({
  pageStack: stack,
  backPage: async () => done.push('back'),
  relaunchPage: async (target: string) => done.push(target),
}))

const shell = '/pages/index/index'

beforeEach(() => {
  done.length = 0
  store.indexPage = 3
})

test.each<[string, BackRule, pages: number, expected: string[], tab: number]>([
  ['one page back', {}, 2, ['back'], 3],
  ['home from a shared page, whatever lies below', { scene: '1' }, 2, [shell], 0],
  [
    'home, and out of the organisation',
    { scene: 1, leaveOrganize: true },
    1,
    ['remove organizeId', shell],
    0,
  ],
  ['to the shell when there is no page below', { scene: '0' }, 1, [shell], 3],
  ['one page back, still in the organisation', { leaveOrganize: true }, 2, ['back'], 3],
])('%s', async (_, rule, pages, expected, tab) => {
  stack.splice(0, stack.length, ...Array.from({ length: pages }, () => ({})))
  await goBack(rule)
  expect(done).toEqual(expected)
  expect(store.indexPage).toBe(tab)
})
