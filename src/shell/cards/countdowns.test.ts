import { expect, test } from 'vitest'
import { timeText } from '~server/framework/time'
import { currentFreePlan, taskTimeLeft, type ActivityPlan } from '../popups/activityPlan'
import { coverStack, groupTimeLeft } from './groupActivity'

const now = new Date(2026, 4, 1, 12, 0, 0).getTime()
const at = (seconds: number) => timeText(now + seconds * 1000)
const hour = 3600
const day = 24 * hour

test.each([
  [26 * hour + 4 * 60 + 9, '26 : 04 : 09'],
  [123 * hour, '123 : 00 : 00'],
  [0, '00 : 00 : 00'],
  [-5, '00 : 00 : 00'],
])('a group buy that ends in %i seconds shows %s', (seconds, text) => {
  expect(groupTimeLeft(`${at(seconds)}.0`, now)).toBe(text)
})

test.each([
  [day + 3 * hour + 5 * 60 + 59, ['01', '03', '05']],
  [30, ['00', '00', '00']],
  [0, ['-1']],
])('a task that ends in %i seconds shows %j', (seconds, parts) => {
  expect(taskTimeLeft(at(seconds), now)).toEqual(parts)
})

test('covers get smaller towards the back', () => {
  expect(coverStack('a,b,c').map((cover) => Object.values(cover))).toEqual([
    ['a', 172, -0, 3],
    ['b', 152, -10, 2],
    ['c', 132, -20, 1],
  ])
  expect(coverStack('')).toEqual([])
})

test('of the free-centre blocks whose time it is, the last one shows', () => {
  const plan = (id: string, url: string, from = -day, to = day): ActivityPlan => ({
    id,
    url,
    showStartTime: at(from),
    showEndTime: at(to),
  })
  const first = plan('1', '免费中心阅读券')
  const second = plan('2', '免费中心新书')
  expect(currentFreePlan([first, second], now)).toMatchObject({ id: '2', from: 'xinshu' })
  const others = [plan('3', '免费中心新书', 0), plan('4', '免费中心新书', -day, 0), plan('5', '20220601')]
  expect(currentFreePlan([first, ...others], now)).toMatchObject({ id: '1', from: 'yueduq' })
  expect(currentFreePlan(others, now)).toBeUndefined()
})
