import { expect, it } from 'vitest'
import { newTotals } from './orderNew'
import { awaitsWriteOff, secondTotal } from './orderSecond'
import { entriesOf } from '@/shell/orders/orderTexts'
import { isPersonalStudyOrder, personalStudyRow } from './recentStudyOrder'

const fees = {
  buyFee: 50,
  buyActualFee: '40.10',
  transFee: 8,
  couponReadTotalMoney: 3,
  cardTotalMoney: 5,
  returnMoney: 2,
}

it.each([
  [1, ['53.00', '53.00', '43.10', '46.10']],
  ['2', ['45.00', '45.00', '35.10', '38.10']],
  [null, ['45.00', '53.00', '43.10', '46.10']],
])('totals of a new-book order with freight type %s', (transFeeType, totals) => {
  expect(Object.values(newTotals).map((total) => total({ ...fees, transFeeType }))).toEqual(totals)
})

it('a used order counts missing amounts as 0 and does not subtract a refund', () => {
  expect(
    secondTotal({ id: '1', orderFee: 20.1, transFee: null, cancelItemFee: 9, cardTotalMoney: '0.2' }),
  ).toBe('19.90')
})

it.each([
  [{}, 2, true],
  [{ status: '7' }, 2, true],
  [{ status: 9 }, 2, false],
  [{ warehouseItemType: 1 }, 2, false],
  [{ collectType: 2 }, 2, false],
  [{ orderVerifyType: 3 }, 2, false],
  [{}, 3, false],
])('%o at a pavilion with check %i waits for a scan: %s', (given, orderFetchType, waits) => {
  const order = {
    id: '1',
    status: 8,
    warehouseItemType: '3',
    collectType: '1',
    orderVerifyType: '2',
    ...given,
  }
  expect(awaitsWriteOff(order, orderFetchType)).toBe(waits)
})

it('keeps the position of missing covers', () => {
  expect(['a,,null,b,', 'a,b', '', null].map(entriesOf)).toEqual([['a', '', '', 'b'], ['a', 'b'], [], []])
})

it.each([
  [{ orderType: 4, orderSource: '1', status: 'P3' }, false],
  [{ orderType: 4, order: { order_source: 2 } }, true],
  [{ orderType: 2, personalOrder: {} }, true],
  [{ orderType: 4, orderSecondBook: { status: 7 } }, false],
  [{ orderType: '7', bookstoreId: 'SF', items: [] }, true],
  [{ orderType: 3, bookstoreId: 'SF', items: [] }, false],
])('%o is a study order: %s', (row, isStudy) => expect(isPersonalStudyOrder(row)).toBe(isStudy))

it.each([
  [
    { status: 'P7', afterSaleStatus: 1, closeReasonCode: 'FULL_REFUND' },
    { statusText: '已退款', action: '查看订单' },
  ],
  [
    { status: 'P5', afterSaleStatus: '1' },
    { statusText: '售后处理中', action: '查看售后进度' },
  ],
  [
    { status: 'P0', personalOrder: { status: 'P6' } },
    { statusKey: 'done', action: '查看评价' },
  ],
  [{ status: 9, statusKey: 'selftake' }, { statusKey: 'selftake' }],
  [{ productImages: 'null' }, { statusKey: 'ship', productName: '订单商品', cover: '', price: '' }],
  [
    {
      payAmount: 0,
      items: [{ productName: '甲', quantity: 2, productImages: '["a","b"]' }, { productName: '乙' }],
    },
    { productName: '甲 ×2、乙', deliveryText: '快递配送 · 3件', cover: 'a', price: '0.00' },
  ],
])('the recent study order %j', (row, shown) => expect(personalStudyRow(row)).toMatchObject(shown))
