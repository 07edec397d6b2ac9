import { expect, test } from 'vitest'
import { bookableWindow, isBookable, pickupDays, windowText } from './pickupWindows'

const may = (day: number, hour: number, minute = 0) => new Date(2025, 4, day, hour, minute).getTime()

test.each([
  [may(1, 10, 29), undefined, '今天 10:30–12:30'],
  [may(1, 10, 30), undefined, '今天 11:00–13:00'],
  [may(1, 23, 45), undefined, '明天 00:00–02:00'],
  [may(1, 10), may(3, 22), '5月3日 22:00–次日00:00'],
  [may(2, 10), may(3, 22), '明天 22:00–次日00:00'],
  [may(1, 10), may(1, 8), '今天 10:30–12:30'],
])('at %i the choice %s stands as %s', (now, start, text) => {
  expect(windowText(bookableWindow(pickupDays(now), start, now)!, now)).toBe(text)
})

test('a late window ends on the next day, and a deadline cuts the days short', () => {
  const now = may(1, 23, 10)
  const days = pickupDays(now, (window) => isBookable(window, may(2, 12), now))
  expect(days.map(({ windows }) => windows.length)).toEqual([1, 21])
  expect(days[0]!.windows[0]).toMatchObject({
    pickupStartTime: '2025-05-01 23:30:00',
    pickupEndTime: '2025-05-02 01:30:00',
  })
})
