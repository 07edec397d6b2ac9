import { expect, test, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { oldestFirst, shownMessage, timeLabel, unreadBatches } from './chatMessage'
import { sellerContext, subjectOfOrder } from './chatSubject'

vi.mock('@/foundation/request', async (original) => ({ ...(await original<object>()), getData: vi.fn() }))

const sentAt = (sendTime: string) => shownMessage({ id: 1, sendTime }, 'me')

test.each([
  ['2020-03-07 09:01:00', '2020-03-07 09:05:00', ''],
  ['2020-03-07 09:00:00', '2020-03-07 09:05:00', '2020年3月7日 09:05'],
  ['2020-03-06 23:59:00', '2020-03-07 00:01:00', '2020年3月7日 00:01'],
  ['', '2020-03-07 09:05:00', '2020年3月7日 09:05'],
  ['2020-03-07 09:00:00', 'soon', ''],
])('after %s, a message of %s is labelled "%s"', (before, time, label) => {
  expect(timeLabel(sentAt(time), sentAt(before))).toBe(label)
})

test('messages of one second keep their order, whichever way the page runs', () => {
  const page = ['00', '01', '01'].map((second, id) => ({ id, sendTime: `2020-03-07 09:00:${second}` }))
  expect(oldestFirst(page)).toEqual(page)
  expect(oldestFirst([...page].reverse())).toEqual(page)
})

test('only unread received messages are marked, a hundred a call', () => {
  const received = { senderUserId: 2, receiverUserId: 1 }
  const rows = [
    ...Array.from({ length: 130 }, (_, at) => ({ id: at + 1, ...received })),
    { id: 'read', ...received, readTime: '2020-03-07 09:00:00' },
    { id: 'own', senderUserId: 1, receiverUserId: 2 },
    received,
  ]
  expect(unreadBatches(rows, '1').map((ids) => ids.length)).toEqual([100, 30])
})

test.each([
  [
    { status: 'P2', collectType: 2 },
    { status: 'pickup', mode: 'self' },
  ],
  [
    { status: 'P7', afterSaleStatus: '1' },
    { status: 'refund', mode: 'express' },
  ],
  [
    { status: 'P9', items: [{}, {}], payAmount: 8 },
    { status: 'ship', product: '2件商品', price: '8.00' },
  ],
])('the order %o heads the chat as %o', (order, subject) => {
  expect(subjectOfOrder(order)).toMatchObject(subject)
})

test('a seller who answers a buyer has that buyer’s order before them, not the newest', async () => {
  const list = [
    { id: 'SO2', buyerUserId: 7 },
    { id: 'SO1', buyerUserId: 5 },
  ]
  vi.mocked(getData).mockResolvedValue({ resultCode: '000000', data: { list } })
  expect(await sellerContext('5')).toMatchObject({ orderId: 'SO1' })
  expect(await sellerContext('9')).toBeUndefined()
})
