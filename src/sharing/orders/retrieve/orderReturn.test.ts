import { expect, test } from 'vitest'
import { bracketed } from './orderReturn'

test.each([
  ['[a, , c ]', ['a', '', 'c']],
  ['[]', ['']],
  [null, []],
])('the covers of %s keep their positions', (text, entries) => {
  expect(bracketed(text)).toEqual(entries)
})
