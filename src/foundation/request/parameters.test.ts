// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
// Compiled before the tests start: on a busy machine that would take the first one's time.
import './parameters'

vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn(), hideLoading: vi.fn() }))
const name = 'brOrderMonthDayRentDiscount'

beforeEach(() => vi.resetModules())

test.each([
  ['0.8', 0.8],
  ['1', 1],
  ['0', 1],
  ['-0.5', 1],
  ['', 1],
  [undefined, 1],
])('a member discount of %o makes the factor %d', async (value, factor) => {
  const reply = { resultCode: '000000', resultDes: '操作成功', data: { [name]: value } }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(reply)))
  const [{ getQueryDiscount }, { store }] = [await import('./parameters'), await import('../store')]
  expect(await getQueryDiscount(name)).toBeUndefined()
  expect(store[name]).toBe(factor)
})

test('an answer is shared for a while, a failure is not', async () => {
  const fetch = vi.fn(async () => new Response(JSON.stringify({ resultCode: '9', resultDes: '稍后再试' })))
  vi.stubGlobal('fetch', fetch)
  const { getQueryDiscount } = await import('./parameters')
  expect(await getQueryDiscount('a')).toBeUndefined()
  fetch.mockImplementation(
    async () => new Response(JSON.stringify({ resultCode: '000000', data: { a: '7' } })),
  )
  expect(await Promise.all([getQueryDiscount('a'), getQueryDiscount('a')])).toEqual([{ a: '7' }, { a: '7' }])
  expect(fetch).toHaveBeenCalledTimes(2)
})
