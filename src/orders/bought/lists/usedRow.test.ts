import { expect, it } from 'vitest'
import { actions, normalizeApiOrder, type ApiOrder } from './usedRow'

const study = { orderSource: '2' }

it.each<[Partial<ApiOrder>, string, string[], object?]>([
  [
    { status: '1', orderFee: 9 },
    '待付款',
    ['立即支付'],
    { amountLabel: '应付', paidAmount: 9, productName: '1本图书' },
  ],
  [{ status: 1, totalPay: 0, orderFee: 18.88 }, '待付款', ['立即支付'], { paidAmount: 0 }],
  [{ status: 8 }, '待自提', []],
  [{ status: 9 }, '已关闭', [], { statusKey: 'closed' }],
  [{ status: 'P3', orderSource: 1 }, '已关闭', []],
  [
    { status: 'P0', payExpireTime: '2020-01-01 00:00:00' },
    '待支付',
    ['联系卖家', '取消订单', '立即支付'],
    { tip: '支付已超时，等待系统取消订单' },
  ],
  [{ ...study, status: 2, statusText: '订单已过期' }, '已取消', [], { amountLabel: '订单金额' }],
  [{ ...study, status: 2, statusKey: 'held' }, '处理中', []],
  [
    { status: 'P7', closeReasonCode: 'GOODS_REFUNDED', payTime: '2024-01-01' },
    '已退款',
    [],
    { amountLabel: '实付' },
  ],
  [{ status: 'P5', afterSaleStatus: 1 }, '退款/售后处理中', ['查看售后进度']],
  [
    { status: 'P6', payAmount: 0, productAmount: 12 },
    '已完成',
    ['联系卖家', '退款/售后', '查看评价'],
    { paidAmount: 0 },
  ],
  [
    { status: 'P3', expressCompany: '顺丰', expressOrderId: 'SF1' },
    '待收货',
    ['联系卖家', '复制单号', '确认收货'],
  ],
  [{ status: 'P3', logisticsText: '京东 JD1' }, '待收货', ['联系卖家', '查看物流', '确认收货']],
])('%j reads %s', (order, statusText, buttons, more = {}) => {
  const row = normalizeApiOrder({ id: '1', ...order })
  expect(row).toMatchObject({ statusText, ...more })
  expect(actions(row)).toEqual(buttons)
})
