import { expect, test } from 'vitest'
import { mapOrder, tabOf, tabs } from '../seller/soldOrder'
import { mapBuyerStatus, mapSellerStatus, productRow, type StudyOrder } from './studyOrder'

const weighed = { actualTransFee: 12, freightAmount: 8 }

test.each<[StudyOrder, buyer: string, seller: string, card: string]>([
  [{ status: 'P0' }, 'pay', 'pay', '待支付'],
  [{ status: 'P0', payExpireTime: '2020-01-01 10:00:00' }, 'closed', 'closed', '待支付'],
  [{ status: 'P0', payExpireTime: 'soon' }, 'pay', 'pay', '待支付'],
  [{ status: 'P1', statusName: '已过期' }, 'closed', 'closed', '待发货'],
  [{ status: 'P1', ...weighed }, 'ship', 'ship', '待发货'],
  [{ status: 'P2' }, 'ship', 'pickup', '快递中'],
  [{ status: 'P3', ...weighed }, 'receive', 'freight', '待支付运费'],
  [{ status: 'P5', ...weighed, freightAdjustStatus: '1' }, 'done', 'freight', '待支付运费'],
  [{ status: 'P3', ...weighed, freightAdjustStatus: 8 }, 'receive', 'receive', '快递中'],
  [{ status: 'P3', ...weighed, freightAdjustTime: '2024-01-01 10:00:00' }, 'receive', 'receive', '快递中'],
  [{ status: 'P5', ...weighed, transFeeDifference: 0 }, 'done', 'done', '已完成'],
  [{ status: 'P3', ...weighed, afterSaleStatus: '1' }, 'receive', 'refund', '售后处理中'],
  [{ status: 'P7', ...weighed }, 'closed', 'closed', '待支付运费'],
  [{ status: 'P7', closeReasonCode: 'GOODS_REFUNDED' }, 'refunded', 'refunded', '已退款'],
  [{ status: 'P9' }, 'ship', 'ship', 'P9'],
])('the state of %j', (order, buyer, seller, card) => {
  expect(mapBuyerStatus(order.status, order)).toBe(buyer)
  expect(mapSellerStatus(order.status, order.afterSaleStatus, order).key).toBe(seller)
  expect(mapOrder(order, 'all').statusText).toBe(card)
})

test('the after-sale tab marks all but closed orders, and parcels share a tab', () => {
  expect(['P5', 'P7'].map((status) => mapOrder({ status }, 'refund').status)).toEqual(['refund', 'closed'])
  expect(['pickup', 'receive', 'freight'].map((key) => tabs[tabOf(key)]!.key)).toEqual([
    'express',
    'express',
    'all',
  ])
})

test.each([
  [
    { quantity: 0, unitPrice: 5.5 },
    { quantity: 1, total: '5.50', unitPrice: '5.50' },
  ],
  [
    { quantity: '4', totalAmount: 30 },
    { quantity: 4, total: '30.00', unitPrice: '7.50' },
  ],
  [
    { productName: null, productImages: null },
    { name: '订单商品', cover: '', total: '0.00' },
  ],
])('the figures of the line %j', (line, row) => expect(productRow(line)).toMatchObject(row))
