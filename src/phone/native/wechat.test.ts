import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setAppInFront } from '@/runtime/appEvents'
import type { PaymentOrder } from '../payment'
import { paymentProviders, requestPayment } from './payment'
import { share } from './sharing'

const { initialize, sendPaymentRequest, sendShare } = vi.hoisted(() => ({
  initialize: vi.fn(async () => {}),
  sendPaymentRequest: vi.fn(),
  sendShare: vi.fn(),
}))
vi.mock('@capgo/capacitor-wechat', () => ({
  CapacitorWechat: {
    initialize,
    isInstalled: async () => ({ installed: initialize.mock.calls.length > 0 }),
    sendPaymentRequest,
    share: sendShare,
  },
}))
vi.mock('../pictureFiles', () => ({ dataAddress: async () => 'data:', smaller: async () => 'small' }))
vi.mock('../settings', () => ({ phoneSettings: { wechatAppId: 'wx1' } }))

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it("starts WeChat's SDK when it is first needed, not with the app's code", async () => {
  expect(initialize).not.toHaveBeenCalled()
  expect(await paymentProviders()).toEqual(['wxpay'])
})

it.each([
  ['waits for an answer that comes just after the return', 61_000, 'paid'],
  ['gives up when the user has come back without one', 600_000, 'unknown'],
])('%s', async (_case, answersAfter, result) => {
  sendPaymentRequest.mockReturnValue(new Promise((done) => setTimeout(done, answersAfter)))
  const paying = requestPayment({} as PaymentOrder)
  await vi.advanceTimersByTimeAsync(0)
  setAppInFront(false)
  await vi.advanceTimersByTimeAsync(60_000)
  setAppInFront(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await paying).toBe(result)
})

it.each([
  ['sent', () => Promise.resolve(), true],
  ['refused', () => Promise.reject(new Error('refused')), false],
  ['unknown, when the user stays in WeChat after it', () => new Promise(() => {}), undefined],
])('a share is %s', async (_case, answer, result) => {
  sendShare.mockImplementation(answer)
  const sharing = share({ kind: 'image', image: 'data:,' }, 'chat')
  await vi.waitFor(() => expect(sendShare).toHaveBeenCalled())
  setAppInFront(false)
  await vi.advanceTimersByTimeAsync(0)
  setAppInFront(true)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await sharing).toBe(result)
})
