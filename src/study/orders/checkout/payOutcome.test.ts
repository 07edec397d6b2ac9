import { expect, test, vi } from 'vitest'
import { getData, noReply } from '@/foundation/request'
import { payOutcome } from './payOutcome'

vi.mock('@/foundation/async/wait', () => ({ wait: async () => {} }))
vi.mock('@/foundation/request', async () => ({
  ...(await import('@/foundation/request/reply')),
  getData: vi.fn(),
}))

// Each id is the status that the server answers for it; "lost" gets no answer.
test.each([
  ['balance', ['P1', 'P4'], [], 'success', 2],
  ['balance', ['P1', 'P7'], [], 'failed', 2],
  ['balance', ['P0'], ['SUCCESS'], 'pending', 4],
  ['balance', ['P7', 'lost'], [], 'pending', 2],
  ['balance', [''], [], 'pending', 1],
  ['wechat', ['P1'], [], 'success', 1],
  [undefined, ['P0'], ['success'], 'success', 1],
  ['wechat', [], ['SUCCESS', 'FAIL'], 'failed', 2],
  ['wechat', ['P1'], ['INITIAL'], 'pending', 6],
  ['wechat', [], ['lost'], 'pending', 6],
  ['wechat', [], [], 'pending', 0],
])('%s with %j and %j is %s after %d queries', async (payType, orderIds, tradeNos, outcome, queries) => {
  const asked = vi.mocked(getData).mockReset()
  asked.mockImplementation(async (_, fields) => {
    const [status] = Object.values(fields!)
    return status === 'lost'
      ? noReply
      : { resultCode: '000000', data: { order: { status }, payStatus: status } }
  })
  expect([await payOutcome({ payType, orderIds, tradeNos }), asked.mock.calls.length]).toEqual([
    outcome,
    queries,
  ])
})
