import { expect, test } from 'vitest'
import { localStatus } from '../shared/activity'
import { getStatusText, registrantGroups } from './organiser'

const at = (hour: number) => `2025-03-08 ${hour}:00:00`
const activity = { id: '1', registrationDeadline: at(11), activityTime: at(13), activityEndTime: at(15) }

test.each([
  [{ status: '2' }, 10, '报名中'],
  [{ status: 2, registrationForm: 3 }, 10, '准备中'],
  [{ status: 2 }, 12, '准备中'],
  [{ status: 2 }, 14, '进行中'],
  [{ status: 2, registrationDeadline: null }, 14, '进行中'],
  [{ status: 2, registrationDeadline: null }, 16, undefined],
  [{ status: 3, activityEndTime: null }, 14, '报名中'],
  [{ status: 4, activityEndTime: null }, 10, '已结束'],
  [{ status: 5 }, 10, '已取消'],
])('%j at %i is labelled %s', (changes, hour, text) => {
  const [row, now] = [{ ...activity, ...changes }, new Date(2025, 2, 8, hour).getTime()]
  expect(getStatusText(row, localStatus(row, now), now)?.text).toBe(text)
})

test('promoted families count once, after the waiting ones', () => {
  const rows = [
    { id: 'a', registrationStatus: '3', adultCount: 2, childCount: 1 },
    { id: 'b', registrationStatus: 2, adultCount: 1 },
  ]
  expect(registrantGroups(rows, { id: '1', registrationForm: 2 })).toEqual([
    { title: '候补用户', size: '(2个家庭、3个大人、1个小孩)', list: [rows[1], rows[0]] },
  ])
})
