import { expect, test } from 'vitest'
import { priceBounds } from './marketFilters'

test.each([
  ['0', '99999999.99', { minPrice: '0.00', maxPrice: '99999999.99' }],
  [' 10 ', '', { minPrice: '10.00', maxPrice: '' }],
  ['9', '10.', { minPrice: '9.00', maxPrice: '10.00' }],
  ['100000000', '', '请输入正确的价格，最多两位小数'],
  ['', '1.234', '请输入正确的价格，最多两位小数'],
  ['10', '9', '最低价不能大于最高价'],
])('the prices "%s" to "%s" give %o', (least, most, result) =>
  expect(priceBounds(least, most)).toEqual(result),
)
