import { expect, test } from 'vitest'
import { latestAfterSale } from '@/orders/shared/latestAfterSale'
import {
  afterSaleState,
  freightAwaitingConfirmation,
  freightRefundDeduction,
  originalRefundAmount,
  platformFreightDecision,
  progressSteps,
  reasonFreightPayer,
  refundReasons,
  refundTotal,
  remainingTime,
  returnCompensationAmount,
  type StudyAfterSale,
} from './afterSaleRules'

test.each<[StudyAfterSale, string]>([
  [{ afterSaleStatus: '7', refundStatus: '3', sellerResult: 1 }, 'failed'],
  [{ afterSaleStatus: 7, refundStatus: 1 }, 'processing'],
  [{ afterSaleStatus: 1, sellerResult: 1 }, 'freightPending'],
  [{ afterSaleStatus: 9 }, 'closed'],
  [{ afterSaleStatus: 10 }, 'pending'],
  [{}, 'pending'],
])('%j is %s', (record, state) => expect(afterSaleState(record)).toBe(state))

test.each<[StudyAfterSale, string]>([
  [
    { refundType: 2, returnMethod: 3, afterSaleStatus: 6 },
    '提交申请已完成 卖家同意已完成 送回商品已完成 卖家收货处理中 退款完成待完成',
  ],
  [
    { refundType: 2, afterSaleStatus: 8, returnSentTime: 'a', returnDeliveredTime: 'b', finishTime: 'c' },
    '提交申请已完成 卖家同意已完成 寄回商品a 卖家收货b 退款完成c',
  ],
  [{ refundType: 1, afterSaleStatus: 7 }, '提交申请已完成 卖家同意已完成 退款完成处理中'],
  [{ refundType: 1, afterSaleStatus: 5 }, '提交申请已完成 卖家同意处理中 退款完成待完成'],
  [{ refundType: 2, afterSaleStatus: 2, applyTime: 'a', sellerProcessTime: 'b' }, '提交申请a 卖家拒绝b'],
  [{ afterSaleStatus: 9, applyTime: 'a', sellerProcessTime: 'b', finishTime: 'c' }, '提交申请a 售后关闭c'],
])('the steps of %j', (record, steps) => {
  const shown = progressSteps(record, (time) => String(time ?? ''))
  expect(shown.map(({ label, time }) => label + time).join(' ')).toBe(steps)
})

const decided = { platformReturnFreightPayer: 1, platformDecisionTime: '2024-03-05 09:00:00' }
const pickup = { returnMethod: 1, returnFreightPayer: 1, differencePayStatus: 1, freightDifference: 8.3 }
const ownExpress = { returnMethod: 2, returnFreightPayer: 2, actualReturnFreight: 12 }
const refunded = { ...ownExpress, refundStatus: 2 }

// Of 50.00 applied for: deduction, goods refund, compensation, total.
test.each<[StudyAfterSale, string]>([
  [pickup, '8.30 41.70 0.00 41.70'],
  [{ ...pickup, returnFreightPayer: '', ...decided }, '8.30 41.70 0.00 41.70'],
  [{ ...pickup, returnFreightPayer: 2, ...decided }, '0.00 50.00 0.00 50.00'],
  [{ ...pickup, freightRefundDeductionAmount: 6 }, '6.00 44.00 0.00 44.00'],
  [{ ...pickup, freightRefundDeductionAmount: 0 }, '0.00 50.00 0.00 50.00'],
  [{ ...pickup, refundTradeNo: 'T' }, '0.00 50.00 0.00 50.00'],
  [{ ...pickup, refundStatus: 2, actualRefundAmount: '44' }, '0.00 44.00 0.00 44.00'],
  [{ ...pickup, freightDifference: 80 }, '50.00 0.00 0.00 0.00'],
  [{ ...pickup, freightDifference: -3 }, '0.00 50.00 0.00 50.00'],
  [ownExpress, '0.00 50.00 12.00 62.00'],
  [
    { ...ownExpress, returnFreightPayer: null, ...decided, platformReturnFreightPayer: 2 },
    '0.00 50.00 0.00 50.00',
  ],
  [refunded, '0.00 50.00 0.00 50.00'],
  [{ ...refunded, returnCompensationStatus: 3, returnFreightConfirmedAmount: 10 }, '0.00 50.00 10.00 50.00'],
  [{ ...refunded, returnCompensationStatus: '2', returnCompensationAmount: 10 }, '0.00 50.00 10.00 60.00'],
  [{ applyRefundAmount: null, goodsRefundAmount: 0.1, freightRefundAmount: '0.2' }, '0.00 0.30 0.00 0.30'],
  [{ applyRefundAmount: '未知' }, '0.00 0.00 0.00 0.00'],
])('the amounts of %j', (record, amounts) => {
  const rules = [freightRefundDeduction, originalRefundAmount, returnCompensationAmount, refundTotal]
  expect(rules.map((rule) => rule({ applyRefundAmount: 50, ...record })).join(' ')).toBe(amounts)
})

test.each<[StudyAfterSale, boolean]>([
  [{}, true],
  [{ afterSaleStatus: 6 }, false],
  [{ returnFreightPayer: 2 }, false],
  [{ freightRefundDeductionAmount: 0 }, false],
  [{ actualReturnFreight: '9' }, false],
])('with %j the refund waits for the freight: %s', (record, waits) => {
  expect(freightAwaitingConfirmation({ ...pickup, afterSaleStatus: 7, ...record })).toBe(waits)
})

test('the seller pays the return for faults of the goods, or when the platform says so', () => {
  expect(refundReasons.received.map(reasonFreightPayer)).toEqual([1, 2, 2, 2, 1])
  expect([' 商品与描述不符 ', '', null].map(reasonFreightPayer)).toEqual([2, 1, 1])
  expect(platformFreightDecision(decided)).toEqual({
    payer: 1,
    reason: '',
    time: decided.platformDecisionTime,
  })
  expect(platformFreightDecision({ ...decided, platformReturnFreightPayer: 3 })).toBeUndefined()
  expect(platformFreightDecision({ platformReturnFreightPayer: 2 })).toBeUndefined()
})

test.each([
  [0.5, '1分'],
  [60, '1小时'],
  [90, '1小时30分'],
  [1445, '1天5分'],
  [0, '已到截止时间'],
  [-5, '已到截止时间'],
  [NaN, '平台规定时限'],
])('%d minutes left read %s', (minutes, text) => {
  expect(remainingTime(1e12 + minutes * 60_000, 1e12)).toBe(text)
})

test('the latest after-sale is found without reordering the list', () => {
  const records = Object.freeze([
    { id: 'undated', afterSaleStatus: 2 },
    { id: 'open', afterSaleStatus: '5', createTime: '2024-03-01 10:00:00' },
    { id: 'newest', afterSaleStatus: 8, applyTime: '2024/03/02 10:00:00' },
  ])
  expect([latestAfterSale(records)?.id, latestAfterSale(records, true)?.id]).toEqual(['newest', 'open'])
  expect(latestAfterSale(records.slice(2), true)).toBeUndefined()
})
