import { expect, it } from 'vitest'
import { coverGroup } from './soldOrder'

it.each([
  ['a,,b,c,', ['a', 'b', 'c']],
  ['a,,', ['a']],
  [',a,', ['']],
  [',,', ['']],
  ['', []],
  [null, []],
])('shows the covers of "%s" as %o', (bookImgs, covers) =>
  expect(coverGroup({ id: '1', bookImgs }).covers).toEqual(covers),
)
