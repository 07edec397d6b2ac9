import { expect, it } from 'vitest'
import { amountFault, cleanAmount } from './typedAmount'

it.each([
  ['.5', '0.5'],
  ['05', '5'],
  ['12.345', '12.34'],
  ['12a', ''],
  ['1.2.3', '1.2.3'],
])('cleans %s', (typed, text) => expect(cleanAmount(typed)).toBe(text))

it.each([
  ['1.2.3', 150, '提现金额不合法'],
  ['200.01', 150, '超出可提现余额'],
  ['0.5', 150, '提现金额需在1-200元之间'],
  ['250', 300, '提现金额需在1-200元之间'],
  ['5.', 150, undefined],
  ['200', 200, undefined],
])('checks %s of %d', (text, allMoney, fault) => expect(amountFault(text, allMoney)).toBe(fault))
