import { expect, it } from 'vitest'
import type { Amount } from '@/foundation/money'
import type { Settlement, SettlementRow } from '@/foundation/records/settlementHandOver'
import { groupBody, newBookPrice } from '../newBooks/newBooks'
import { changeGrade, usedBody, type UsedGroup } from '../used/usedCopies'
import type { Choices } from './choices'
import { isNewOrderOf, isUsedOrderOf } from './lostPurchase'
import { freeFreightHint, type PurchaseFee } from './purchaseFee'

const courier = {
  chooseIndex: 1,
  // As it was typed; the order has it without the blank.
  userAddress: { id: 'A1', address: '泉城路188号 ' },
  select2quan: { couponId: 'YH2' },
} as Choices
const pickUp: Choices = { ...courier, chooseIndex: 0 }
const group = (): UsedGroup => ({
  warehouse: '',
  warehouseCode: '001',
  list: [{ id: 'BJ1', categoryName: '呐喊', bookItemId: '10001', latticeId: 'A-1', secondHandFineness: '2' }],
})

it.each<[SettlementRow, number | undefined]>([
  [{ fixedPrice: 39.8, activityDiscount: 0.75, defaultDiscount: 0.9 }, 29.85],
  [{ fixedPrice: 39.8, activityDiscount: 1, defaultDiscount: 0.9 }, 35.82],
  [{ fixedPrice: 39.8, activityDiscount: null, defaultDiscount: 0 }, 39.8],
  [{ fixedPrice: null }, undefined],
])('the price of a new book %j', (row, price) => {
  expect(newBookPrice(row)).toBe(price)
})

it.each<[PurchaseFee, Amount, Amount, string]>([
  [{ transFeeReduceRuleType: '1', transFee: '6.1' }, 20.2, '7', '购买图书满42.70元可免运费 （还差22.50元）'],
  [{ transFeeReduceRuleType: 2, transFee: 8 }, 20, '7', ''],
  [{ transFeeReduceRuleType: 1, transFee: 8 }, 20, undefined, ''],
])('the hint at free freight for %j and books of %s', (fee, books, rate, hint) => {
  expect(freeFreightHint(fee, books, rate)).toBe(hint)
})

it('sends address and freight coupon only for a courier', () => {
  const sets: Settlement = { bookList: [{ id: 'XB1', amount: 2 }], day: 7, groupId: 'TG1' }
  const sent = { addressId: 'A1', transportCouponId: 'YH2' }
  expect(usedBody([group()], 7, courier)).toMatchObject(sent)
  expect(usedBody([group()], 7, pickUp)).toMatchObject({ addressId: '', transportCouponId: '' })
  expect(groupBody(sets, courier, { warehouseCode: '001' })).toMatchObject(sent)
  expect(groupBody(sets, courier, { warehouseCode: '001' })).not.toHaveProperty('warehouseCode')
  expect(groupBody(sets, pickUp, { warehouseCode: '001' })).not.toHaveProperty('transportCouponId')
})

it.each([
  ['001', 2, '10001'],
  ['001', 1, ''],
  ['002', 2, ''],
])('pavilion %s and grade %i leave the copy "%s"', (warehouseCode, grade, bookItemId) => {
  const changed = group()
  changeGrade(changed, changed.list[0]!, { warehouseCode, warehouse: '' }, grade)
  expect(changed).toMatchObject({ warehouseCode, list: [{ bookItemId, secondHandFineness: grade }] })
})

it.each<[string, object, boolean | undefined]>([
  ['the same', {}, true],
  ['another pavilion', { warehouseCode: '002' }, false],
  ['another title', { items: [{ categoryName: '茶馆', bookItemId: '20001' }] }, false],
  ['a buy-out', { orderLoanId: '5' }, false],
  ['another copy', { items: [{ categoryName: '呐喊', bookItemId: '10002' }] }, undefined],
  ['another total', { orderFee: 12 }, undefined],
  ['unread items', { items: null }, undefined],
])('a lost order of used copies: %s', (_case, given, found) => {
  const items = [{ categoryName: '呐喊', bookItemId: '10001' }]
  const order = { id: '7', status: '1', warehouseCode: '001', collectType: 1, orderFee: 9.5, items, ...given }
  expect(isUsedOrderOf(order, group(), pickUp, { totalPay: '9.50' })).toBe(found)
})

it.each<[string, object, boolean | undefined]>([
  ['the same', {}, true],
  ['another quantity', { items: [{ categoryName: '呐喊', amount: 1 }] }, false],
  ['another address', { address: '济南市经十路1号' }, undefined],
])('a lost order of new books: %s', (_case, given, found) => {
  const bookList = [{ categoryName: '呐喊', amount: 2 }]
  const order = {
    id: '7',
    status: 1,
    buyActualFee: 30,
    transFee: 8,
    address: '济南市泉城路188号',
    items: bookList,
    ...given,
  }
  expect(isNewOrderOf(order, { bookList, day: 7 }, courier, { totalPay: 38 })).toBe(found)
})
