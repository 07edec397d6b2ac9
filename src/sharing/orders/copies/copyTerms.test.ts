import { expect, test } from 'vitest'
import { borrowTypeFault, incomeEstimate } from './copyTerms'

const kept = { warehouseId: '005', secondHandBookType: 2 }
const forSale = { warehouseId: '005', secondHandBookType: '1' }
const elsewhere = { warehouseId: '001', secondHandBookType: 2 }

test.each([
  [[kept, forSale], 2, undefined],
  [[kept, elsewhere], 2, '书阁不支持设置免费借阅'],
  [[kept, elsewhere], 3, undefined],
  [[kept, forSale], 3, '转卖图书不支持设置仅现场翻阅'],
  [[forSale, elsewhere], 1, undefined],
])('one copy that does not fit refuses the batch (%#)', (copies, type, fault) => {
  expect(borrowTypeFault(copies, type, ['005'])).toBe(fault)
})

const table = [0.5, 0.4, 0.3].map((disCount, id) => ({ id, name: '', disCount }))

test.each([
  [40, table, '0.70', '¥ 8.40-¥ 14.00'],
  ['6.7', table, '0.30', '¥ 0.60-¥ 1.01'],
  [40, table, 0, '¥ 0.00-¥ 0.00'],
  [40, [], '0.70', ''],
  [null, table, '0.70', ''],
])('the income from a base price of %s (%#)', (price, discounts, share, text) => {
  expect(incomeEstimate(price, discounts, share)).toBe(text)
})
