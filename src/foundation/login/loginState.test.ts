// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { removeStorage, setStorage } from '@/phone/storage'
import { basketCount, getShareData } from './loginState'
import { hasManagerPermission } from './managerMenu'
import { store } from '../store'

vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn(), hideLoading: vi.fn() }))

beforeEach(() => {
  localStorage.clear()
  store.setValue('loginStatus', false)
  const reply = { resultCode: '000000', resultDes: '操作成功', data: 3 }
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(reply)))
})

test('an accepted token logs in again, unless the user has logged out meanwhile', async () => {
  setStorage('token', 't')
  setStorage('userMessage', { userId: 'u' })
  const counting = basketCount()
  removeStorage('token')
  expect(await counting).toBe(3)
  expect(store.loginStatus).toBe(false)

  setStorage('token', 't')
  await basketCount()
  expect(store.loginStatus).toBe(true)
  expect(store.userInfo).toEqual({ userId: 'u' })
})

test("who logs in while the former user's totals are on their way is not shown them", async () => {
  const before = store.share.total
  setStorage('token', 'former')
  const asked = getShareData()
  setStorage('token', 'next')
  await asked
  expect(store.share.total).toBe(before)
  await getShareData()
  expect(store.share.total).toBe(3)
})

test.each([
  [[{ operateCode: 12 }], true],
  ['[{"operateCode":"12"}]', true],
  ['[{"operateCode":"1', false],
  [{ operateCode: '12' }, false],
  [undefined, false],
])('a manager with %o may do 12: %s', (stored, allowed) => {
  setStorage('managerMenuOperationList', stored)
  expect(hasManagerPermission('12')).toBe(allowed)
})
