// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { findBooksBasket as basket } from './findBooksBasket'

vi.mock('@/runtime/overlays', () => ({ showToast: vi.fn() }))

beforeEach(() => {
  removeStorage('findBooksBasket')
  setStorage('cityName', { id: '370100', name: '济南市' })
})

const ids = () => basket.all().map(({ bookItemId }) => bookItemId)

test('each copy is in the basket once, with the region of that time', () => {
  expect([basket.add('a'), basket.add('b'), basket.add('a')]).toEqual([true, true, false])
  expect(showToast).toHaveBeenLastCalledWith('当前图书已经加入书篮', { duration: 2000 })
  expect(getStorage('findBooksBasket')).toEqual([
    { bookItemId: 'a', regionId: '370100' },
    { bookItemId: 'b', regionId: '370100' },
  ])
})

test('another copy takes the first place, also one that is in the basket already', () => {
  for (const id of ['a', 'b', 'c']) basket.add(id)
  basket.replace('b', 'd')
  expect(ids()).toEqual(['d', 'a', 'c'])
  basket.replace('a', 'c')
  expect(ids()).toEqual(['c', 'd'])
  basket.replace('none', 'e')
  expect(ids()).toEqual(['c', 'd'])
})

test('what somebody else has put in or emptied meanwhile is respected', () => {
  basket.add('a')
  localStorage.setItem('findBooksBasket', JSON.stringify([{ bookItemId: 'b' }, null]))
  basket.remove('a')
  expect([basket.has('a'), basket.has('b'), basket.count()]).toEqual([false, true, 1])
  removeStorage('findBooksBasket')
  basket.remove('b')
  expect(basket.all()).toEqual([])
})
