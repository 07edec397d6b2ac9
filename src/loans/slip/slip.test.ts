import { expect, it } from 'vitest'
import type { LoanOrderItem } from '../shared/loanOrderItem'
import type { OrderLoan } from '../shared/orderLoan'
import { bookLists, itemPrice } from './bookLists'
import { feeRows } from './feeRows'

const order = { collectType: 1, vipType: 1, freeDepositType: 0, depositFee: 59.7 } as OrderLoan
const book = (categoryName: string, given: Partial<LoanOrderItem> = {}) =>
  ({ bookItemId: categoryName, categoryName, matchStatus: 1, ...given }) as LoanOrderItem

it.each<[string, Partial<OrderLoan>, LoanOrderItem[]]>([
  ['借阅图书（1）: a', { status: 4 }, [book('a'), book('b', { status: '6' })]],
  ['配书失败: b', { status: '12' }, [book('b', { matchStatus: null })]],
  ['配书失败: b | 配书成功: a', { status: 27 }, [book('a'), book('b', { matchStatus: '0' })]],
  [
    '核验异常: b,c | 核验通过: a',
    { status: 13, depositReturnType: '1' },
    [book('a'), book('b', { checkResult: '2' }), book('c', { checkResult: 3 })],
  ],
  ['核验通过: b', { status: 10, depositReturnType: 2 }, [book('b', { checkResult: 3 })]],
])('lists %s', (text, given, books) => {
  const lists = bookLists({ ...order, ...given }, books)
  expect(lists.map((list) => `${list.name}: ${list.books.map((one) => one.categoryName)}`).join(' | ')).toBe(
    text,
  )
})

it('lends books free of charge to members and in the house', () => {
  const priced = book('a', { loadFee: 3.2, rent: 0.5, discount: null, defaultDiscount: 0.8 })
  const child = { ...priced, classification1: '09' }
  expect(itemPrice(order, priced)).toEqual({ price: 3.2 })
  expect(itemPrice({ ...order, vipType: 3 }, child)).toEqual({ free: '内部免费借', before: '0.4' })
  const member = { ...order, vipType: '2', vipLevelType: 2 }
  expect(itemPrice(member, priced)).toEqual({ free: '会员免费', before: '0.4' })
  expect(itemPrice(member, child)).toEqual({ price: 3.2 })
})

it('explains what a loan costs', () => {
  const rowsOf = (given: Partial<OrderLoan>, books: LoanOrderItem[] = []) =>
    feeRows({ ...order, ...given }, books).map(
      ({ name, amount, words, before }) => `${name} ${words ?? amount}${before ? ` (${before})` : ''}`,
    )
  expect(rowsOf({ calculatorLoanActualFee: '4.00', renewalsFee: '0.00', cardTotalMoney: '1.50' })).toEqual([
    '押金 59.7',
    '借阅费用 4',
    '阅读卡 -1.5',
  ])
  const byPost = { collectType: 2, transFee: 12, transFeeType: 3, shareBeanFee: 250, freeDepositType: '4' }
  expect(rowsOf({ ...byPost, vipType: 2, vipLevelType: 2 }, [book('a')])).toEqual([
    '押金 信用额度支付 (59.7)',
    '借阅费用 会员免费',
    '往返运费 免运费 (12)',
    '享豆抵扣 -2.5',
  ])
})
