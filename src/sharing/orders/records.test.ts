import { expect, test } from 'vitest'
import { byYear } from './borrowRecords'
import { firstImage } from './sharedCopy'
import { dealStateText, reasiontext } from './unQualified'

test.each([
  [1, '1,5', '工具类图书、破损严重'],
  ['1', '1,,99,3@@@@有水渍', '工具类图书、缺少ISBN码、有水渍'],
  [1, '@@@@有水渍', '有水渍'],
  [2, '4', '长期无人借阅'],
  [2, null, ''],
  [null, '1@@@@有水渍', ''],
])('source %j gives the reasons %j as %j', (itemSource, reasion, text) =>
  expect(reasiontext({ itemSource, reasion })).toBe(text),
)

test.each([
  ['1', '2', '已捐赠'],
  [4, 4, '已寄出'],
  [1, 4, ''],
  [2, 3, ''],
  [5, null, '已下架'],
])('handling %j in state %j reads %j', (dealType, dealStatus, text) =>
  expect(dealStateText({ dealType, dealStatus })).toBe(text),
)

test('the first picture skips empty fields and the text "null"', () =>
  expect(firstImage(null, '', 'null', 'a,b')).toBe('a'))

test('a later page adds its records under their year', () => {
  const records = ['2023-05-01 08:00:00', '2024-01-09 08:00:00', '2023-12-31 08:00:00'].map((orderTime) => ({
    orderTime,
  }))
  const lines = (oldestFirst: boolean) =>
    byYear(records, oldestFirst).map(({ heading, day }) => heading + day)
  expect(lines(false)).toEqual(['2024年01/09', '2023年05/01', '12/31'])
  expect(lines(true)).toEqual(['2023年05/01', '12/31', '2024年01/09'])
})
