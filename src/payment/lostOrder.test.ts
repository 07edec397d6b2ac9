import { expect, test } from 'vitest'
import { orderOfGroup } from './lostOrder'

test.each([
  ['one of them was cancelled', [11, 20], 20],
  ['one of them was paid by itself', [20, 1], 1],
  ['the other was cancelled', [11, 1], 1],
  ['all were cancelled', [11, '11'], 11],
  ['one of them can’t be read', [11, null], null],
])('orders that are paid together, when %s', (_what, states, known) => {
  const order = orderOfGroup(
    states.map((status) => ({ status })),
    [11],
  )
  expect(order).toEqual({ status: known })
})
