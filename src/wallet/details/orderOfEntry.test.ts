import { expect, it } from 'vitest'
import { orderOfEntry } from './orderOfEntry'

const orderId = '24030512345678'

it.each([
  [
    { type: 3, orderType: '1' },
    false,
    '借书单号',
    orderId,
    `/pageshome/pages/other/loanSlipDetails?id=${orderId}`,
  ],
  [{ type: 4, orderType: 3 }, false, '借书单号', '24030512******', undefined],
  [{ type: '4', orderType: 2 }, false, '共享单号', '24030512******', undefined],
  [
    { type: 3, orderType: 2, status: 14 },
    false,
    '共享单号',
    orderId,
    `/pagesshare/pages/shareOrderResult?shareId=${orderId}`,
  ],
  [
    { type: 2, orderType: 4, status: 9 },
    true,
    '借书单号',
    orderId,
    `/pagesshare/pages/shareDetails?shareId=${orderId}`,
  ],
  [{ type: 1, orderType: 1 }, true, '借书单号', orderId, undefined],
  [{ type: 3, orderType: '15' }, false, '订单号', orderId, undefined],
])('shows the order of %j', (entry, organization, label, value, page) =>
  expect(orderOfEntry({ id: '1', orderId, ...entry }, organization)).toEqual({ label, value, page }),
)
