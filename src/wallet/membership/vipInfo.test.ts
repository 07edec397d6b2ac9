import { expect, it, vi } from 'vitest'
import { codeFault, payablePrice } from './vipInfo'

it.each([
  [{ originalPrice: 298, discount: 0.6, warehouseDeductionFee: 20 }, false, '178.80'],
  [{ originalPrice: '298', discount: '0.6', warehouseDeductionFee: 20 }, true, '158.80'],
  [{ originalPrice: 29, discount: null, initPayPrice: 9.9 }, true, '9.90'],
  [{ originalPrice: 20.1, discount: 0.85 }, false, '17.09'],
  [{ initPayPrice: 9.9, warehouseDeductionFee: 20 }, true, '0.00'],
  [{ originalPrice: 29, discount: '' }, false, '29.00'],
  [{ originalPrice: null }, false, '--'],
])('prices %j', (plan, withCode, price) => expect(payablePrice({ id: '1', ...plan }, withCode)).toBe(price))

it.each([
  ['2024-03-01', '2024-03-09', '2', undefined],
  ['2024-03-01', '2024-03-09', 3, '优享码无效'],
  ['2024-03-06', '2024-03-09', 2, '优享码无效'],
  ['2024-03-01', '2024-03-04', 2, '优享码已过期，请联系邀请人重新提供'],
  ['2024-03-01', null, 2, '优享码无效'],
])(
  'checks a code from %s to %s in state %s',
  (vipDiscountStartTime, vipDiscountEndTime, vipDiscountStatus, fault) => {
    vi.setSystemTime(new Date(2024, 2, 5))
    expect(codeFault({ vipDiscountStartTime, vipDiscountEndTime, vipDiscountStatus })).toBe(fault)
    vi.useRealTimers()
  },
)
