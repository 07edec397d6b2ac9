import { expect, test } from 'vitest'
import {
  buildQueryParams,
  expireDays,
  mapPointsDetailRow,
  startingFilter,
  type PointsFilter,
} from './pointsFlow'

const endTime = '2024-05-10 09:08:07'
const now = new Date(2024, 4, 10, 9, 8, 7).getTime()

test.each<[Partial<PointsFilter>, object]>([
  [
    { pointsMin: '0', pointsMax: '十' },
    { startTime: '2024-05-03 09:08:07', endTime, minPointsValue: 0 },
  ],
  [
    { timeRange: 'month', flowType: 'income' },
    { startTime: '2024-05-01 00:00:00', endTime, pointsType: '2' },
  ],
  [{ timeRange: 'custom', customEnd: '2024-05-09' }, { endTime: '2024-05-09 23:59:59' }],
  [
    { timeRange: 'custom', customStart: '2024-05-09' },
    { startTime: '2024-05-09 00:00:00', endTime },
  ],
])('the filter %j asks for %j', (filter, fields) => {
  expect(buildQueryParams({ ...startingFilter(), ...filter }, now)).toEqual(fields)
})

test.each([
  [{ pointsType: 1, pointsValue: 20 }, { delta: -20 }],
  [
    { points_type: '3', points_value: -20, create_time: endTime },
    { delta: 20, id: `${endTime}--20`, time: '2024/05/10 09:08' },
  ],
  [
    { pointsType: '1', pointsValue: null, createTime: null },
    { delta: 0, time: '', title: '' },
  ],
])('the row %j reads %j', (row, view) => {
  expect(mapPointsDetailRow(row)).toMatchObject(view)
})

test('the reminder counts down the last week of the year', () => {
  expect([23, 24, 26, 31].map((day) => expireDays(new Date(2024, 11, day, 9).getTime()))).toEqual([
    0, 7, 5, 0,
  ])
})
