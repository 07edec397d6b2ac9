import { expect, it } from 'vitest'
import { usePrice } from './usePrice'

it('has its price although an earlier request hangs', async () => {
  const { ask, asking } = usePrice()
  void ask(new Promise(() => {}))
  expect(asking.value).toBe(true)
  expect(await ask(Promise.resolve(3))).toBe(3)
  expect(asking.value).toBe(false)
})
