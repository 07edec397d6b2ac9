import { expect, test } from 'vitest'
import { isActivityActiveOnDay, parseConfigJson } from './pointsCampaign'
import { getSignDays, readSignRules, rewardText } from './pointsTask'

test.each([
  ['2', 2],
  ["{'pointsMultiple': 3}", 3],
  ['{“pointsMultiple”: “4”}', '4'],
  ['pointsMultiple=1.5', '1.5'],
  [JSON.stringify('{"pointsMultiple":2}'), 2],
  [{ pointsMultiple: 5 }, 5],
  [true, 1],
  ['双倍', undefined],
  ['"双倍"', undefined],
  [null, undefined],
])('the configuration %j multiplies by %j', (configJson, multiple) => {
  expect(parseConfigJson(configJson).pointsMultiple).toBe(multiple)
})

const campaign = {
  id: 'A',
  configJson: { pointsMultiple: '1.1' },
  showStartTime: '2024-05-01 23:00:00',
  showEndTime: '2024-05-03 08:00:00',
}
const secondOfMay = new Date(2024, 4, 2, 12).getTime()

test.each([
  [campaign, [false, true, true, true, false]],
  [{ ...campaign, id: null }, Array(5).fill(false)],
  [{ ...campaign, showEndTime: null }, Array(5).fill(false)],
])('the window of %j counts whole days', (plan, active) => {
  expect([-2, -1, 0, 1, 2].map((offset) => isActivityActiveOnDay(plan, offset, secondOfMay))).toEqual(active)
})

const rules = [
  { days: 3, points: 5 },
  { days: 7, points: 10 },
]

test.each([
  [{ rules }, [2, 2, 2, 5, 5]],
  [{ rules, continuousClockDay: 4 }, [5, 5, 5, 10, 10]],
  [{ rules: [...rules].reverse(), continuousClockDay: 8 }, [5, 5, 5, 5, 5]],
  [{ basePoints: 100, campaign }, [110, 110, 100, 100, 100]],
  [{ campaign: { ...campaign, configJson: {} } }, [2, 2, 2, 2, 2]],
  [{ basePoints: null, rules }, [0, 0, 0, 5, 5]],
])('with %j the five days bring %j', (terms, points) => {
  expect(getSignDays({ basePoints: 2, ...terms }, secondOfMay).map((day) => day.points)).toEqual(points)
})

test('missing rules are none, and broken ones are unknown', () => {
  expect([null, '', '[', '{}'].map(readSignRules)).toEqual([[], [], undefined, undefined])
})

test('a boosted reward names its multiplier', () => {
  expect(rewardText({ basePoints: '10' }, 1.5)).toBe('15（1.5倍）')
})
