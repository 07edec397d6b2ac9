import { expect, it } from 'vitest'
import { unfitVouchers } from './unfitVouchers'

const all = { selectquan: {}, select2quan: {}, selectka: 'K1' }

it.each([
  [all, '优惠券不可用，请重新选择', 'selectquan'],
  [{ ...all, selectquan: undefined }, '优惠券不可用，请重新选择', 'select2quan'],
  [all, '运费券已过期', 'select2quan'],
  [all, '阅读卡余额不足', 'selectka'],
  [all, '系统繁忙', ''],
  [all, '《卡拉马佐夫兄弟》库存不足', ''],
])('of %j the refusal "%s" is about "%s"', (chosen, refusal, unfit) => {
  expect(unfitVouchers(chosen, refusal).join()).toBe(unfit)
})
