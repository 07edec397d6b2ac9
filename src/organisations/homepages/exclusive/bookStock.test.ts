import { expect, test } from 'vitest'
import { bookStock } from './bookStock'

test.each([
  [{ stock: 9, secondAvailable: 3 }, '2', '3本可选'],
  [{ stock: 9 }, '2', '0本可选'],
  [{ stock: 7, frozen: 2, browseStock: 1, bookNum: 2 }, '0', '4套可借'],
  [{ stock: 6 }, '0', '图书充足'],
  [{ stock: 1, frozen: 1, browseStock: 1 }, '0', '0本可借'],
] as const)('%j of kind %s reads %s', (book, kind, text) => expect(bookStock(book, kind).text).toBe(text))
