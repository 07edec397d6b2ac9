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
  expect([getStorage('userMessage'), getStorage('token'), getStorage('missing')]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
})

it('tells an empty value from an absent one', () => {
  setStorage('a', '')
  setStorage('b', 0)
  setStorage('c', null)
  setStorage('d', undefined)
  expect(['a', 'b', 'c', 'd'].map((key) => getStorage(key))).toEqual(['', 0, null, undefined])
})

it('goes on with the newest value when the storage is full', () => {
  setStorage('cityName', { id: '1' })
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  setStorage('cityName', { id: '2' })
  expect(getStorage('cityName')).toEqual({ id: '2' })
  full.mockRestore()
  setStorage('cityName', { id: '3' })
  expect([getStorage('cityName'), localStorage.getItem('cityName')]).toEqual([{ id: '3' }, '{"id":"3"}'])
  removeStorage('cityName')
  expect(getStorage('cityName')).toBeUndefined()
})
