import { expect, test } from 'vitest'
import { bookParamsOf, loanPrice, salePrice, verdictOf } from './countedCopy'

test.each([
  ['001-3-1FL', 'inPlace'],
  ['001-3-2FL', 'misplaced'],
  ['', 'abnormal'],
  [null, 'abnormal'],
  ['暂未分配', 'abnormal'],
])('a copy recorded in %s, found in 3-1FL, is %s', (latticeId, verdict) => {
  expect(verdictOf(bookParamsOf({ id: '100010008', latticeId }), '3-1FL')).toBe(verdict)
})

test.each([
  [{ rent: 0.3, discount: 1 }, 1, '3.00'],
  [{ rent: 0.1, discount: 1 }, 1, '1.00'],
  [{ rent: '0.35', discount: '0', defaultDiscount: '0.7' }, 0.85, '2.13'],
  [{ rent: null, discount: 1 }, 1, '--'],
])('the loan price of %o at %d is %s', (copy, monthDiscount, price) => {
  expect(loanPrice(copy, monthDiscount)).toBe(price)
})

test('the sale price takes the discount by the name of the grade, not by its place in the table', () => {
  const table = [
    { id: 1, name: '略旧', disCount: 0.5 },
    { id: 2, name: '极新', disCount: 0.85 },
  ]
  const prices = ['1', 2, 3].map((grade) =>
    salePrice({ secondPrice: 19.9, secondHandFineness: grade }, table),
  )
  expect(prices).toEqual(['16.92', '0.00', '9.95'])
})
