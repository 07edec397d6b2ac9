import { expect, test } from 'vitest'
import {
  _borrowBgg,
  _borrowBggmy,
  _orderBg,
  _shugeBiaoshi,
  ledgerName,
  organizeLedgerName,
  statusName,
  type Code,
  type LedgerEntry,
  type OrderKindName,
} from './statusNames'

test.each<[OrderKindName, Code, Code, string]>([
  ['loan', 1, undefined, '待支付'],
  ['loan', '30', undefined, '核验中'],
  ['loan', 14, '1', '待自取'],
  ['loan', 14, 2, '配书成功'],
  ['loan', 31, undefined, ''],
  ['newBook', 2, undefined, ''],
  ['secondHand', 11, undefined, '部分配书失败'],
  ['share', 0, undefined, '待支付'],
  ['share', 2, 1, '待送书'],
  ['share', 2, 2, '待取书'],
  ['share', 16, 1, '已送达'],
  ['share', '', undefined, ''],
])('%s order of status %j, collected by %j: %s', (kind, status, collectType, name) => {
  expect(statusName(kind, status, collectType)).toBe(name)
})

test('badges tell partly failed loans apart only among recent orders', () => {
  expect([_borrowBggmy('27'), _borrowBgg('27'), _borrowBggmy(18), _orderBg(0), _orderBg('')]).toEqual([
    '5',
    '3',
    '2',
    '2',
    '3',
  ])
})

test("a members' pavilion for children counts as a members' pavilion", () => {
  expect(_shugeBiaoshi({ warehouseType: '4', warehouseClassType: 2 })).toMatchObject({ name: '内部' })
  expect(_shugeBiaoshi({ warehouseType: 1, warehouseClassType: 2 })).toMatchObject({ name: '儿童' })
  expect(_shugeBiaoshi({ warehouseType: 1 })).toBe('')
})

test.each<[LedgerEntry, string, string]>([
  [{ type: 4, orderType: 13, nameType: 3 }, '书香建设补贴', '充值'],
  [{ type: 3, orderType: 2 }, '共享支出', '退款'],
  [{ type: 3, orderType: 2, nameType: 4, name: '自定' }, '自定', '自定'],
  [{ type: '1', orderType: '10', nameType: '1' }, '券包支出', ''],
  [{ type: 3, orderType: 20 }, '商城订单', '退款'],
  [{ type: 1, orderType: 1, nameType: 2 }, '交押金', '共享单运费支出'],
  [{ type: 2, orderType: 11 }, '退押金', '活动收入'],
  [{ type: 8 }, '退款', ''],
  [{ type: 5 }, '充值', '充值赠送'],
])('ledger entry %j', (entry, own, organisation) => {
  expect([ledgerName(entry), organizeLedgerName(entry)]).toEqual([own, organisation])
})
