import { expect, test, vi } from 'vitest'
import { fetchWithin } from './network'

test('an answer that never comes is given up, even where the sender pays no heed to the signal', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  await expect(fetchWithin(5, '/client/orderLoan/payOrder', { method: 'POST' })).rejects.toThrow()
})
