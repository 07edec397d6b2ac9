import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { getData } from '@/foundation/request'
import { notice } from '@/runtime/overlays'
import { openStudyOrder } from './openStudyOrder'

const phone = vi.hoisted(() => ({ page: 'list' }))
vi.mock('@/runtime/pages', () => ({ topPage: () => phone.page, openPage: vi.fn() }))
vi.mock('@/foundation/request', () => ({
  success: (reply?: { resultCode: string }) => reply?.resultCode === '000000',
  getData: vi.fn(),
}))

const address = '/pagesstudy/pages/orderDetail?role=buyer&id=42'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  [
    [
      { id: 'A', afterSaleStatus: 9 },
      { id: 'B', afterSaleStatus: 1, refundReasonCode: 'ORDER_CANCEL_X' },
    ],
    [address],
  ],
  [
    [
      { id: 'A', afterSaleStatus: 1, createTime: '2024-01-01 10:00:00' },
      { id: 'B', afterSaleStatus: '3', applyTime: '2024-02-01 10:00:00' },
    ],
    ['/pagesstudy/pages/refundApply', { orderId: '42', afterSaleId: 'B' }],
  ],
  // The goods are back at the seller, the money isn't at the buyer yet.
  [[{ id: 'A', afterSaleStatus: 6 }], ['/pagesstudy/pages/refundApply', { orderId: '42', afterSaleId: 'A' }]],
])('with the after-sales %j opens %j, once', async (data, target) => {
  vi.mocked(getData).mockResolvedValue({ resultCode: '000000', data })
  const open = vi.fn()
  await Promise.all([openStudyOrder(address, open), openStudyOrder(address, open)])
  expect(open.mock.calls).toEqual([target])
})

it('on the next page another order opens, whatever becomes of the first', async () => {
  const [first, second] = [vi.fn(), vi.fn()]
  vi.mocked(getData)
    .mockReturnValueOnce(new Promise(() => {}))
    .mockResolvedValue({ resultCode: '000000' })
  void openStudyOrder(address, first)
  phone.page = 'home'
  await openStudyOrder(address, second)
  expect(second).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(15_000)
  expect([first.mock.calls, notice.value?.text]).toEqual([[], undefined])
})

it('gives up after 15 seconds, and then takes a new tap', async () => {
  const open = vi.fn()
  vi.mocked(getData)
    .mockReturnValueOnce(new Promise(() => {}))
    .mockResolvedValue({ resultCode: '000000' })
  void openStudyOrder(address, open)
  await vi.advanceTimersByTimeAsync(15_000)
  expect(notice.value?.text).toBe('订单状态加载超时，请重试')
  await openStudyOrder(address, open)
  expect(open).toHaveBeenCalledOnce()
})
