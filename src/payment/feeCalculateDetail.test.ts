import { describe, expect, it } from 'vitest'
import {
  appliedShareBeans,
  beansFor,
  borrowFee,
  calcShareBeanMaxUsable,
  cashPart,
  coversWithBeans,
  parseShareBeanDiscountYuan,
  shareBeanShortfall,
  syncShareBeanBalanceFromDetail,
  toldOf,
} from './feeCalculateDetail'

it('counts one bean for each whole fen, exactly', () => {
  // 1.15 and 0.29 lie below their decimal value in binary.
  const cases = [0.29, 1.15, '1.15', 12.345, 0, -3, null, 'x']
  expect(cases.map(beansFor)).toEqual([29, 115, 115, 1234, 0, 0, 0, 0])
  expect(calcShareBeanMaxUsable(500, 3.456)).toBe(345)
  expect(calcShareBeanMaxUsable('many', 3)).toBe(0)
})

it.each([
  { beans: 29, yuan: 0.29, covers: true, missing: 0 },
  { beans: 28, yuan: 0.29, covers: false, missing: 1 },
  { beans: 0, yuan: 0.29, covers: false, missing: 0 },
  { beans: 500, yuan: 0, covers: false, missing: 0 },
])('$beans beans for $yuan yuan', ({ beans, yuan, covers, missing }) => {
  expect(coversWithBeans(beans, yuan)).toBe(covers)
  expect(shareBeanShortfall(beans, yuan)).toBe(missing)
})

describe('what a fee says about beans', () => {
  it.each([
    [{ shareBeanDiscountAmount: 0, shareBeanDeduction: 2.5, actualShareBean: 350 }, 3.5],
    [{ shareBeanDeduction: 2.5, actualShareBean: 350 }, 2.5],
    [{ actualShareBean: '', actualShareBeans: 350 }, 0],
    [null, 0],
  ])('%j takes off %d yuan', (detail, yuan) => expect(parseShareBeanDiscountYuan(detail)).toBe(yuan))

  it('finds count and amount whichever of them is told', () => {
    expect(appliedShareBeans({ shareBeanReduce: 6 })).toEqual({ beans: 600, yuan: 6 })
    expect(appliedShareBeans({ overdueShareCountFee: 320 })).toEqual({ beans: 320, yuan: 3.2 })
    expect(appliedShareBeans({})).toEqual({ beans: 0, yuan: 0 })
  })

  it('a null takes beans back, and nothing else', () => {
    const known = { overdueDay: 2, overdueShareCountFee: 320 }
    const answer = { overdueDay: null, overdueShareCountFee: null } as never
    const fee = { ...known, ...toldOf(answer) }
    expect([fee.overdueDay, appliedShareBeans(fee).beans]).toEqual([2, 0])
  })

  it('keeps the known balance when a fee tells none', () => {
    const target = { shareBean: 5 }
    syncShareBeanBalanceFromDetail({ userShareBean: '', shareBean: 120 }, target)
    syncShareBeanBalanceFromDetail({ userShareBean: null }, target)
    expect(target.shareBean).toBe(120)
  })
})

describe('amounts of a loan', () => {
  const detail = { realRent: 12.1, transFee: 8, realTransFee: 6, couponDeduction: 5, cardTotalMoney: 0.2 }

  it('pays cash for what coupon and cards leave, with freight only for a courier', () => {
    expect(cashPart(detail)).toBe(12.9)
    expect(cashPart(detail, 'borrow', false)).toBe(6.9)
    expect(cashPart({ realRent: 3, couponDeduction: 5 })).toBe(0)
    expect(cashPart({ rent: 4 }, 'renew')).toBe(4)
  })

  it('names the fee after coupon and cards, and nothing where borrowing is free', () => {
    expect(borrowFee({ ...detail, transFeeReduce: 2 })).toBe(12.9)
    expect(borrowFee({ realRent: 9, calculatorLoanActualFee: 7 })).toBe(7)
    expect(borrowFee({ ...detail, freeLoanFeeType: '2' })).toBe(0)
    expect(borrowFee({ ...detail, vipType: 3 })).toBe(0)
  })
})
