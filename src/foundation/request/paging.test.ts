import { expect, it } from 'vitest'
import { nextPage } from './paging'

it.each([
  [{ hasNextPage: false, nextPage: 2 }, 12, 0],
  [{ nextPage: 2, total: 5 }, 5, 2],
  [{ nextPage: 0, total: 99 }, 12, 0],
  [{ total: 12 }, 12, 0],
  [{ total: 13, nextPage: null }, 12, 2],
  [{}, 12, 2],
  [{ hasNextPage: true }, 5, 0],
  [null, 0, 0],
])('after a first page %o with %i of 12 rows comes page %i', (data, count, next) => {
  expect(nextPage(data, Array(count).fill({}), 1, 12)).toBe(next)
})
