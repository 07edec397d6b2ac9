import { expect, test, vi } from 'vitest'
import { setStorage } from '@/phone/storage'
import { dueFor, keepUnpaid, unpaidShipBacks, type UnpaidShipBack } from './unpaidShipBacks'

vi.mock('@/runtime/pages', () => ({}))

const order = (request: string, handleId?: string, itemIds = 'a,b'): UnpaidShipBack => ({
  request,
  handleId,
  itemIds,
  transFee: 8,
})

test.each<[string, UnpaidShipBack[] | UnpaidShipBack, Record<string, string>, string | undefined]>([
  ['the order that carries a book', [order('x', '1', 'c'), order('y', '2')], { b: '2' }, '2'],
  ['the only one that an earlier version kept', order('x', '1'), { a: '1' }, '1'],
  ['one whose id only its books tell', [order('x')], { b: '7' }, '7'],
  [
    'none for the books of an order that the phone has not made',
    [order('x', '1'), order('y', undefined, 'c')],
    { a: '2' },
    undefined,
  ],
  ['none before the order has reached its books', [order('x')], { a: '' }, undefined],
])('due is %s', (_, stored, books, due) => {
  setStorage('unpaidShipBack', stored as UnpaidShipBack[])
  const rows = Object.entries(books).map(([id, handleOrderId]) => ({ id, handleOrderId }))
  expect(dueFor(rows)?.handleId).toBe(due)
})

test('an unanswered order with another address leaves the first one payable until its own id is known', () => {
  setStorage('unpaidShipBack', [order('near', '1'), order('other', '5', 'c')])
  keepUnpaid(order('far'))
  expect(dueFor([{ id: 'a', handleOrderId: '1' }])?.request).toBe('near')
  keepUnpaid(order('far', '2'))
  expect(unpaidShipBacks().map(({ handleId }) => handleId)).toEqual(['5', '2'])
})
