import { afterEach, expect, it, vi } from 'vitest'
import { badgeWidth } from '@/sharecards/templates/numberBadge'
import { badgeText } from './invitationTemplates'
import { isReached, lastMonthPeriod } from './userMessengerGrade'

afterEach(() => vi.useRealTimers())

it.each([
  [undefined, '0', 27],
  [-3, '0', 27],
  [7, '07', 38],
  [5.5, '05.5', 51],
  [12, '12', 38],
  ['12.5', '12.5', 51],
])('the figure %s is drawn as %s on a badge %i wide', (value, text, width) => {
  expect([badgeText(value), badgeWidth(badgeText(value))]).toEqual([text, width])
})

it.each([
  ['2024/05/31', '2024-4-01 ～ 2024-4-30'],
  ['2024/03/30', '2024-2-01 ～ 2024-2-29'],
  ['2025/01/01', '2024-12-01 ～ 2024-12-31'],
])('on %s the honour roll covers %s', (today, period) => {
  vi.useFakeTimers({ now: new Date(today) })
  expect(lastMonthPeriod()).toBe(period)
})

it.each([
  [2, '10', true],
  [10, '10', true],
  [10, '2', false],
  [0, undefined, false],
  [null, '2', false],
])('grade %s is reached at level %s: %s', (level, own, reached) => {
  expect(isReached({ level }, own)).toBe(reached)
})
