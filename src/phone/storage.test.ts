// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from './storage'

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
})

it('takes a value that can’t be read for none', () => {
  localStorage.setItem('userMessage', '{"userId":')
  localStorage.setItem('token', 'abc')
  expect([getStorage('userMessage'), getStorage('token'), getStorage('sid')]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

it('tells an empty value from an absent one', () => {
  setStorage('token', '')
  setStorage('orderNum', 0)
  setStorage('prePage', null)
  setStorage('sid', undefined)
  expect((['token', 'orderNum', 'prePage', 'sid'] as const).map((key) => getStorage(key))).toEqual([
    '',
    0,
    undefined,
    undefined,
  ])
})

it('goes on with the newest value when the storage is full', () => {
  setStorage('address', { id: '1' })
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  setStorage('address', { id: '2' })
  expect(getStorage('address')).toEqual({ id: '2' })
  full.mockRestore()
  setStorage('address', { id: '3' })
  expect([getStorage('address'), localStorage.getItem('address')]).toEqual([{ id: '3' }, '{"id":"3"}'])
  removeStorage('address')
  expect(getStorage('address')).toBeUndefined()
})
