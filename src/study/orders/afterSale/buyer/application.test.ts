import { expect, test } from 'vitest'
import type { StudyOrder } from '../../record/studyOrder'
import { maximumRefund, recordToShow, refundQuantity, validAmount } from './application'

const line = { id: 'L', totalAmount: 30, quantity: 3 }
const refunded = {
  afterSaleStatus: '8',
  orderItemId: 'L',
  refundQuantity: 1,
  goodsRefundAmount: 10,
  actualRefundAmount: 10,
}

test.each<[StudyOrder, object, string]>([
  [{}, {}, '20.00'],
  [{}, { afterSaleStatus: 2 }, '30.00'],
  [{}, { orderItemId: 'other' }, '25.00'],
  [{}, { goodsRefundAmount: 15, actualRefundAmount: 15 }, '15.00'],
  [{ payAmount: 0, productAmount: 30 }, { freightRefundDeductionAmount: 4 }, '16.00'],
  [{ freightBearType: 1, freightAdjustStatus: 5, freightRefundAmount: 8 }, {}, '17.00'],
  [{ freightBearType: 2, freightAdjustStatus: 5, freightRefundAmount: 8 }, {}, '20.00'],
  [{ payAmount: 5 }, {}, '0.00'],
])('of an order %j with an earlier refund %j at most %s', (order, earlier, most) => {
  expect(maximumRefund({ payAmount: 35, ...order }, line, [{ ...refunded, ...earlier }])).toBe(most)
})

test('what is left of the price can be asked for when every piece has had a refund', () => {
  const rows = [{ ...refunded, refundQuantity: 3, goodsRefundAmount: 24 }]
  expect([refundQuantity(line, rows), maximumRefund({ payAmount: 35 }, line, rows)]).toEqual([1, '6.00'])
})

test('an amount is plain money up to the maximum', () => {
  const typed = ['12.345', '0', '-1', '1e1', '20.01', '5.', '20.00', '5']
  expect(typed.filter((text) => validAmount(text, '20.00'))).toEqual(['20.00', '5'])
})

// The statuses of the order's records, oldest first.
test.each([
  [[3, 2], false, 3],
  [[8, 2], false, 2],
  [[2, 8], false, undefined],
  [[8], true, 8],
])('of %j, asked for progress: %s, the page shows %s', (statuses, wantsProgress, shown) => {
  const rows = statuses.map((afterSaleStatus, place) => ({ afterSaleStatus, createTime: place + 1 }))
  expect(recordToShow(rows, wantsProgress)?.afterSaleStatus).toBe(shown)
})
