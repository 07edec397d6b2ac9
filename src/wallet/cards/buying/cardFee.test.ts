import { expect, test } from 'vitest'
import { freeFreightHint, hasTotal } from './cardFee'

test('only a total that the server has named is known', () => {
  const totals = [0, '0.00', 58, null, undefined, '', 'NaN', -1]
  expect(totals.filter((totalPay) => hasTotal({ totalPay }))).toEqual([0, '0.00', 58])
})

test.each([
  [1, 8, '10', '购买满80.00元可免运费 （还差30.00元）'],
  ['1', '6.10', 8.3, '购买满50.63元可免运费 （还差0.63元）'],
  [2, 8, '10', ''],
  [1, 8, undefined, ''],
  [1, null, '10', ''],
])('rule %s, freight %s, factor %s', (transFeeReduceRuleType, transFee, factor, hint) => {
  expect(freeFreightHint({ transFeeReduceRuleType, transFee, realPrice: 50 }, factor)).toBe(hint)
})
