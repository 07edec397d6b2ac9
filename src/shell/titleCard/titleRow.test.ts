import { expect, test } from 'vitest'
import {
  internalRent,
  lowestUsedPrice,
  newBookPrice,
  rentPrice,
  stockLine,
  titleCover,
  type TitleRow,
} from './titleRow'

const lines: [TitleRow, string, string][] = [
  [{}, 'never', '暂无共享'],
  [{ stock: 3, frozen: 3, saleStock: 0 }, 'none', '全部借出'],
  [{ stock: 2, browseStock: 2 }, 'none', '全部借出'],
  [{ stock: 4, bookNum: 2 }, 'some', '4套可借'],
  [{ stock: 2, saleStock: 1 }, 'few', '2本可借 · 1本可买'],
  [{ stock: 0, saleStock: 3 }, 'some', '3本可买'],
  [{ stock: 1, frozen: 1, saleStock: 9 }, 'plenty', '9本可买'],
  [{ stock: 1, saleStock: 6 }, 'plenty', '图书充足'],
  [{ stock: 9, frozen: 3, browseStock: null }, 'plenty', '图书充足'],
]
test.each(lines)('the shelves hold %o: %s %s', (row, level, text) => {
  expect(stockLine(row)).toEqual({ level, text })
})

test('a lending list counts neither copies for sale nor those that stay in the house', () => {
  const row = { stock: 3, frozen: 1, browseStock: 2, saleStock: 8 }
  expect(stockLine(row, { lendingOnly: true })).toEqual({ level: 'few', text: '2本可借' })
})

test.each<[TitleRow, number, object]>([
  [{ rent: 0.9, defaultDiscount: 1 }, 1, { price: '9.00' }],
  [{ rent: 0.9, defaultDiscount: 0.5 }, 0.8, { price: '3.60', before: '9.00' }],
  [{ rent: 0.9, discount: 0.9, defaultDiscount: 1 }, 1, { price: '8.10', before: '9.00' }],
  [{ rent: 0.9, discount: 0, defaultDiscount: 1 }, 1, { price: '9.00' }],
  [{ rent: 0.1, discount: null }, 1, { price: '2.00' }],
])('a loan of %o with the factor %d costs %o', (row, factor, price) => {
  expect(rentPrice(row, factor)).toEqual(price)
})

test('some lists show the full rent beside a discount of 0', () => {
  const row = { rent: 0.9, discount: 0, defaultDiscount: 1 }
  expect(rentPrice(row, 1, { zeroCounts: true }).before).toBe('9.00')
  expect(internalRent({ rent: 2.5, defaultDiscount: 1 })).toBe('2.5')
})

test('a campaign goes before the usual discount of a new book', () => {
  const book = { fixedPrice: 30, defaultDiscount: 0.8 }
  expect(newBookPrice({ ...book, activityDiscount: 0.5 })).toEqual({ price: '15.00', before: '30.00' })
  expect(newBookPrice({ ...book, activityDiscount: 1 })).toEqual({ price: '24.00', before: '30.00' })
  expect(newBookPrice({ fixedPrice: 30 })).toEqual({ price: '30.00' })
})

test.each<[TitleRow, string | undefined]>([
  [{ secondPrice: 10 }, '5.00'],
  [{ secondPrice: 10, studyMinSalePrice: '4.5' }, '4.50'],
  [{ secondPrice: 10, warehouseSaleStock: 0, studyMinSalePrice: 8 }, '8.00'],
  [{ secondPrice: 10, warehouseSaleStock: 0 }, undefined],
  [{ secondPrice: -1, studyMinSalePrice: 'x' }, undefined],
  [{ secondPrice: 10, relativelyNewStock: 2, relativelyNewFrozen: 1 }, '10.00'],
])('the cheapest used copy of %o costs %s', (row, price) => {
  // The table's order says nothing about the prices.
  const discounts = [0.5, 1].map((disCount, id) => ({ id, name: '', disCount }))
  expect(lowestUsedPrice(row, discounts)).toBe(price)
  expect(lowestUsedPrice({ secondPrice: 10 }, [])).toBe('10.00')
})

test('lists differ in the cover that they show first', () => {
  const row = { frontImgId: 'front', smallImgId: 'small', qualifiedImg: 'copy' }
  expect([titleCover(row), titleCover(row, 'small')]).toEqual(['front', 'small'])
  expect(titleCover({ frontImgId: '', qualifiedImg: 'copy' })).toBe('copy')
})
