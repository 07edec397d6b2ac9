import { expect, it } from 'vitest'
import { useRecord } from './useRecord'

it('keeps what was read when a later load fails, also "none", and has a value for what never was', async () => {
  const answers = [undefined, null, undefined, 3, undefined]
  const { record, failed, load } = useRecord<number | null>(async () => answers.shift(), 0)
  const seen = []
  while (answers.length) {
    await load()
    seen.push([record.value, failed.value])
  }
  expect(seen).toEqual([
    [0, true],
    [null, false],
    [null, true],
    [3, false],
    [3, true],
  ])
})
