import { expect, it } from 'vitest'
import type { FeeCalculateDetail, LoanOrderFee } from '@/payment/feeCalculateDetail'
import { applyFees, bookPrice, type CheckoutGroup, type CheckoutRow } from './checkout'
import { matchOrder, type OrderRow } from './madeOrder'

const group = (warehouseCode: string, ...list: CheckoutRow[]): CheckoutGroup => ({
  warehouse: '',
  warehouseCode,
  list,
})
const rent = { rent: 0.4, discount: null, defaultDiscount: 0.95 }

it.each<[string, Partial<CheckoutGroup>, CheckoutRow, number, object]>([
  ['an ordinary loan', { vipType: 1 }, { realRent: 2.4, freeItemType: 1 }, 30, { price: 2.4 }],
  [
    'an ordinary loan whose codes are texts',
    { vipType: '1' },
    { realRent: 2.4, freeItemType: '1' },
    30,
    { price: 2.4 },
  ],
  ['a copy lent free', { vipType: 1 }, { realRent: 2.4, freeItemType: 2 }, 30, { price: 0 }],
  ['a member', { vipType: 2 }, rent, 30, { free: '会员免费', before: '3.04' }],
  ['a member for days without a price', { vipType: 2 }, rent, 7, { free: '会员免费', before: '' }],
  [
    'a member of level 2 with a children’s book',
    { vipType: '2', vipLevelType: '2' },
    { ...rent, classification1: '09', realRent: 2.1, freeItemType: 1 },
    30,
    { price: 2.1 },
  ],
  [
    'an internal pavilion',
    { vipType: '3' },
    { rent: 3.5, discount: 1 },
    20,
    { free: '内部免费借', before: '3.5' },
  ],
])('prices a book for %s', (_who, kind, row, day, price) => {
  expect(bookPrice({ ...group('001'), ...kind }, row, day, 0.8)).toEqual(price)
})

it('gives each pavilion and title its share of the fee, and leaves alone what has none', () => {
  const itemFees = { BJ1: { realRent: 2, deposit: 30, freeItemType: 1 } }
  const fee = { warehouseCode: '001', workTime: '09:00', vipType: 1, itemFees } as unknown as LoanOrderFee
  const groups = [group('001', { id: 'C1', categoryId: 'BJ1' }, { id: 'BJ2' }), group('002', { id: 'BJ1' })]
  // An open chooser holds the row that it changes.
  const [row] = groups[0]!.list
  applyFees(groups, { loanOrderFees: [fee] } satisfies FeeCalculateDetail)
  expect(row).toMatchObject({ deposit2: 30, realRent: 2 })
  expect(groups).toEqual([
    { ...group('001', row!, { id: 'BJ2' }), workTime: '09:00', vipType: 1 },
    group('002', { id: 'BJ1' }),
  ])
})

const ordered = group('001', { categoryName: '呐喊' }, { categoryName: '红楼梦' })
const row = (given: OrderRow = {}): OrderRow => ({
  id: '7',
  status: '1',
  time: 30,
  warehouseCode: '001',
  bookCategoryNames: '红楼梦,呐喊,',
  ...given,
})

it.each<[string, OrderRow[], CheckoutGroup[], unknown]>([
  [
    'the one of the same books',
    [row({ id: '6', bookCategoryNames: '呐喊,' }), row()],
    [ordered],
    { orderId: '7', orderNum: 1 },
  ],
  [
    'none among other terms and states',
    [row({ time: 1 }), row({ status: 20 }), row({ warehouseCode: '002' })],
    [ordered],
    'none',
  ],
  ['two alike', [row(), row({ id: '8' })], [ordered], 'unknown'],
  ['a row without titles', [row({ bookCategoryNames: null })], [ordered], 'unknown'],
  [
    'a group, whose id the list does not tell',
    [row()],
    [ordered, group('002', { categoryName: '茶馆' })],
    'unknown',
  ],
])('looks for a lost order: %s', (_case, rows, groups, found) => {
  expect(matchOrder(rows, groups, 30)).toEqual(found)
})
