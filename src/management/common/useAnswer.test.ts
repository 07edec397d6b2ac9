import { expect, test } from 'vitest'
import { useAnswer } from './useAnswer'

test('a failed reload keeps the orders of a pavilion, but never for another one', async () => {
  let reply: { resultCode: string; data?: string } = { resultCode: '000000', data: 'orders of 001' }
  const { data, state, load } = useAnswer(async () => reply)
  await load('001')
  reply = { resultCode: '999999' }
  await load()
  expect(data.value).toBe('orders of 001')
  const loading = load('002')
  expect([data.value, state.value]).toEqual([undefined, 'loading'])
  await loading
  expect([data.value, state.value]).toEqual([undefined, 'failed'])
})
