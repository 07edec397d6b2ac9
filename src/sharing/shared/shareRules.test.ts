import { expect, test } from 'vitest'
import { bookCountOf, selfTakeBufferDay, sharePageOf, volumeCountOf } from './bookShare'

test.each([
  [0, 'shareOrderResult'],
  ['6', 'shareOrderResult'],
  ['14', 'shareOrderResult'],
  [7, 'shareDetails'],
  [13, 'shareDetails'],
  [null, 'shareDetails'],
  ['', 'shareDetails'],
])('an order in status %j opens %s', (status, page) =>
  expect(sharePageOf({ id: 'G1', status })).toBe(`/pagesshare/pages/${page}?shareId=G1`),
)

test.each([
  [3, 0, 12, undefined],
  [8, 0, 10, undefined],
  [9, 2, 10, 12],
  [12, 2, 12, 14],
])('status %i with %i further volumes', (status, qualifiedAdditionalNum, books, volumes) => {
  const share = { status, qualifiedAdditionalNum, shareBookNo: 12, checkQualifiedNo: 10 }
  expect([bookCountOf(share), volumeCountOf(share)]).toEqual([books, volumes])
})

test.each([
  [47 * 3600, '1天'],
  [5 * 3600 + 189, '05:03:09'],
  [0, ''],
  [NaN, ''],
])('%d seconds before the deadline', (seconds, text) => expect(selfTakeBufferDay(seconds * 1000)).toBe(text))
