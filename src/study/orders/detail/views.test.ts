import { expect, test } from 'vitest'
import type { StudyAfterSale } from '../afterSaleRules'
import type { StudyOrder } from '../record/studyOrder'
import { buyerButtons, buyerKey, buyerState } from './buyerView'
import { sellerAfterSaleReminder, sellerAmounts } from './sellerView'

const now = new Date(2100, 0, 1).getTime()
const inMinutes = (minutes: number) => now + minutes * 60_000
const cancelled = { refundReasonCode: 'ORDER_CANCEL_OTHER', afterSaleStatus: 7 }

test.each<[StudyOrder, StudyAfterSale[], string]>([
  [{ status: 'P0', payExpireTime: '2100-01-01 01:30:05' }, [], '剩余 90:05，超时订单将自动取消'],
  [{ status: 'P0' }, [], '等待支付'],
  [{ status: 'P3', auto_receive_time: inMinutes(2880) }, [], '商品已发出，若未确认收货，2天后自动确认收货'],
  [{ status: 'P3', autoReceiveTime: inMinutes(2880), deliveryMode: 1 }, [], '商品已发出，请耐心等待'],
  [{ status: 'P3' }, [], '商品已发出，请留意物流'],
  [{ status: 'P1' }, [cancelled], '平台正在处理退款'],
  [{ status: 'P7' }, [cancelled], '订单已取消'],
  [
    { status: 'P5' },
    [{ afterSaleStatus: 3, returnMethod: '3', buyerReturnDeadline: inMinutes(90) }],
    '请在 1小时30分 内送回商品',
  ],
])("the buyer's hint for %j with %j", (order, afterSales, hint) => {
  const detail = { order: { ...order, id: '1' }, bookstore: {}, afterSales }
  expect(buyerState(buyerKey(detail), detail, now).hint).toBe(hint)
})

test('a refund is offered until the deadline', () => {
  const offered = (afterSaleDeadline?: number, isReviewed = false) =>
    buyerButtons('done', { status: isReviewed ? 'P6' : 'P5', afterSaleDeadline }, isReviewed, now).some(
      ({ name }) => name === '退款/售后',
    )
  expect([undefined, inMinutes(1), now].map((deadline) => offered(deadline))).toEqual([true, true, false])
  // Whoever has written a review keeps the right to it.
  expect(offered(inMinutes(1), true)).toBe(true)
})

test.each<[StudyAfterSale | undefined, string]>([
  [undefined, '订单有售后申请，请查看详情处理'],
  [{ afterSaleStatus: 1, sellerHandleDeadline: inMinutes(90) }, '买家申请售后，请在 1小时30分 内处理'],
  [{ afterSaleStatus: 1, sellerHandleDeadline: inMinutes(-1) }, '售后处理时限已到，请查看最新进度'],
  [{ afterSaleStatus: 3, returnMethod: 3 }, '已同意退货，等待买家送回'],
  [
    {
      afterSaleStatus: 5,
      returnMethod: 1,
      returnFreightPayer: 2,
      differencePayStatus: 1,
      freightDifference: 2,
    },
    '退货运费待补付，请查看详情处理',
  ],
  [
    {
      afterSaleStatus: 5,
      returnMethod: 1,
      returnFreightPayer: 1,
      differencePayStatus: 1,
      freightDifference: 2,
    },
    '买家已寄回商品，请留意物流信息',
  ],
])("the seller's reminder of %j", (afterSale, text) => {
  expect(sellerAfterSaleReminder(afterSale, now).join(' ')).toBe(text)
})

test("the seller's missing amounts are worked out", () => {
  const order = { productAmount: 20, serviceFee: '0.06', freightAdvanceAmount: 18.1, freightAmount: 10 }
  expect(sellerAmounts(order)).toMatchObject({ sellerReceivable: '19.94', prepaid: 8.1 })
})
