import { expect, test } from 'vitest'
import { pointsOrderRow } from './pointsOrder'
import { recentCards } from './recentRows'

test.each([
  [
    { orderType: '2', warehouseId: '001' },
    { kind: 'loan', order: { warehouseCode: '001' } },
  ],
  [{ orderType: 4, orderSource: '1', status: 'P3' }, { kind: 'second' }],
  [{ orderType: 4, status: 'P3' }, { kind: 'study' }],
  [{ orderType: 7, bookstoreId: 'S1', items: [] }, { kind: 'study' }],
])('the card of %j', (row, card) => expect(recentCards([{ id: '1', ...row }])).toMatchObject([card]))

test.each([
  [{ order_status: '1', collect_type: '1', order_verify_type: '2' }, '未核销', '去核销', 'selfOrdering?id=R'],
  [{ orderStatus: 1, collectType: 1, orderVerifyType: 3 }, '已核销', undefined, 'selfOrdering?id=R'],
  [{ id: 'P', orderStatus: 0, order_status: 3, collectType: 3 }, '待支付', '支付', 'virtualOrdering?id=P'],
  [{ orderStatus: '1', collectType: '2', orderVerifyType: '2' }, '待发货', undefined, 'expressOrdering?id=R'],
  [null, '待处理', undefined, 'expressOrdering?id=R'],
])('the points order %j', (orderProduct, statusText, button, page) =>
  expect(pointsOrderRow({ id: 'R', orderProduct })).toMatchObject({
    statusText,
    button,
    address: `/pagesPoints/spendPoints/${page}`,
    orderTime: '',
  }),
)
