import { expect, it } from 'vitest'
import { momentOf } from '@/foundation/format/dates'
import { discountState, isDuringDate } from './discountState'

const [start, end] = ['2024-01-01 00:00:00', '2024-12-31 23:59:59']
const [before, after] = ['2023-12-31 23:59:59', '2025-01-01 00:00:00']

it.each([
  [start, before, '2', 'grey', '待生效'],
  [start, start, '2', 'green', '生效中'],
  [start, end, '2', 'green', '生效中'],
  [start, after, '2', 'grey', '已失效'],
  ['', end, '2', 'grey', '已失效'],
  [start, end, '3', 'red', '已停用'],
  [start, after, '3', 'grey', '已停用'],
  [start, end, '1', 'grey', '待启用'],
  [start, before, '1', 'grey', undefined],
  [start, end, '', 'red', undefined],
])('a code from "%s", at %s in state "%s", is %s and %s', (from, now, status, dot, label) => {
  expect(discountState(isDuringDate(from, end, momentOf(now)), status)).toEqual({ dot, label })
})
