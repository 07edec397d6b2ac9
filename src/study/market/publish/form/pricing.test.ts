/*
 * Checks the fee preview, the price keypad and the condition factors with tables of cases.
 */
import { expect, test } from 'vitest'
import { conditionDiscount, confirmedPrice, feePreview, inputPriceKey, pricingOf } from './pricing'

// The default rate is 0.006, so 12.5 has a fee of 0.075, shown as 0.08. At a discount of 8 it is
// 0.06, which leaves 12.44. A discount of 12 and a rate of 1.5 are out of range and give way to
// the defaults.
test.each([
  ['100', {}, '暂不收取', '-¥0.60', '100.00'],
  ['100', { pbBaseServiceFeeDiscount: '10' }, '-¥0.60', '', '99.40'],
  ['12.5', { pbBaseServiceFeeDiscount: '10' }, '-¥0.08', '', '12.42'],
  ['12.5', { pbBaseServiceFeeDiscount: 8, pbBaseServiceFeeRate: ' ' }, '-¥0.06', '-¥0.08', '12.44'],
  ['100.', { pbBaseServiceFeeDiscount: '12', pbBaseServiceFeeRate: '1.5' }, '暂不收取', '-¥0.60', '100.00'],
  ['0.83', {}, '暂不收取', '', '0.83'],
  ['', {}, '0', '', '0.00'],
])('the fee on %s with %o', (price, parameters, fee, struck, incomePrice) => {
  expect(feePreview(price, pricingOf(parameters))).toEqual({ percent: 0.6, fee, struck, incomePrice })
})

// Keys are fed in one by one: in ".5.67" the first dot gives "0.", the second is ignored, and the
// 7 comes after two decimals.
test.each([
  ['.5.67', false, '0.56', '0.56'],
  ['05', false, '5', '5'],
  ['05', true, '05', '5'],
  ['12345678.', false, '1234567', '1234567'],
  ['12.5', false, '12.5', '12.50'],
  ['.', false, '0.', ''],
])('the keys %s', (keys, keepsZero, typed, confirmed) => {
  expect([...keys].reduce((text, key) => inputPriceKey(text, key, keepsZero), '')).toBe(typed)
  expect(confirmedPrice(typed)).toBe(confirmed)
})

// Without names the worst condition takes the smallest factor, 0.5, not the fourth row's 1.
test.each([
  ['[{"name":"合格","disCount":0.4},{"name":"过旧过脏","disCount":"0.45"}]', [0.4, 0.45, 0.4, 0.45]],
  [
    [{ disCount: 0.8 }, { disCount: 0.5 }, { disCount: 0.6 }, { disCount: 1 }],
    [0.8, 0.5, 0.6, 0.5],
  ],
  ['not a table', [0, 0, 0, 0]],
])('the factors of the conditions in %j', (table, factors) => {
  const { secondHandDiscounts } = pricingOf({ shbBookCategoryFinenessDisCount: table })
  expect([0, 1, 2, 3].map((index) => conditionDiscount(index, secondHandDiscounts))).toEqual(factors)
})
