import { expect, it } from 'vitest'
import { borrowPrice, purchaseGrade, setBasketBookStatus } from './bookBasket'

it.each([
  ['one copy is left to borrow', { stock: 3, frozen: 1, browseStock: 1 }, '121'],
  ['the last one is read on the spot only', { stock: 3, frozen: 1, browseStock: 2 }, '222'],
  ['any condition is for sale', { brandNewStock: 1 }, '211'],
  [
    'the chosen condition is sold out',
    { secondHandFineness: 2, relativelyNewStock: 1, relativelyNewFrozen: 1, qualifiedStock: 4 },
    '222',
  ],
  ['more are held than there are', { qualifiedStock: 0, qualifiedFrozen: 2, extremelyNewStock: 1 }, '211'],
] as const)('%s', (_case, row, expected) => {
  const { borrowStatus, secondStatus, status } = setBasketBookStatus({ id: '1', type: 1, ...row })
  expect(`${borrowStatus}${secondStatus}${status}`).toBe(expected)
})

it('means the cheapest condition that there is, unless one was chosen', () => {
  expect(purchaseGrade({ extremelyNewStock: 1, qualifiedStock: 1 })).toBe(3)
  expect(purchaseGrade({ extremelyNewStock: 1, relativelyNewStock: 1, relativelyNewFrozen: 1 })).toBe(1)
  expect(purchaseGrade({ brandNewStock: 1 })).toBe(4)
  expect(purchaseGrade({ secondHandFineness: '2', qualifiedStock: 1 })).toBe(2)
})

it('names the price of a loan by what is lent free', () => {
  const row = { id: '1', type: 1, rent: 0.45, defaultDiscount: 0.9 } as const
  const price = borrowPrice(row, 0.8)
  expect(price).toBe('3.28')
  expect(borrowPrice({ ...row, freeBookCount: 2, notFreeBookCount: 1 }, 0.8)).toBe(`0 ~ ${price}`)
  expect(borrowPrice({ ...row, freeBookCount: 2 }, 0.8)).toBe('0')
})
