import { expect, test } from 'vitest'
import { parseArray, parseJson, parseRecord } from './json'

test.each([
  ['{"id":1}', { id: 1 }, { id: 1 }, undefined],
  ['[1,null]', [1, null], undefined, [1]],
  ['0', 0, undefined, undefined],
  ['null', undefined, undefined, undefined],
  ['{"id":', undefined, undefined, undefined],
  [null, undefined, undefined, undefined],
])('%s as a value, a record and a list', (text, value, record, list) => {
  expect([parseJson(text), parseRecord(text), parseArray(text)]).toEqual([value, record, list])
})
