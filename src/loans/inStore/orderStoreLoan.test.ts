// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { momentOf } from '@/foundation/format/dates'
import { countOf, feeText } from './orderStoreLoan'

const finishTime = '2025-03-01 12:00:00'

it.each([
  [3661, false, '1小时1分1秒'],
  [3600, false, '1小时'],
  [60, false, '1分'],
  [0.4, false, ''],
  [-0.9, false, ''],
  [-1, true, '1秒'],
  [-90_061, true, '25小时1分1秒'],
])('%s seconds before the end of the free time', (seconds, over, text) => {
  const count = countOf(finishTime, momentOf(finishTime) - seconds * 1000)!
  expect([count.over, count.parts.map(({ figure, unit }) => figure + unit).join('')]).toEqual([over, text])
})

it.each([
  [{ warehouseType: '4', vipType: 2 }, 0, '内部免费'],
  [{ warehouseType: 1, vipType: '2' }, 0, '会员免费'],
  [{ warehouseType: 4, vipType: 2 }, 1.5, '¥1.50'],
  [{}, 0, '¥0.00'],
])('the fee of %o at %s', (loan, fee, text) => expect(feeText(loan, fee)).toBe(text))
