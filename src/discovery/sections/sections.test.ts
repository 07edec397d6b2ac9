import { expect, test } from 'vitest'
import { sectionOf, starsOf } from './sections'

test.each([
  [0.5, 1],
  [5.9, 1],
  [6, 2],
  [7.9, 3],
  [8, 4],
  [9.5, 5],
  [10, 5],
  [10.1, 0],
])('a score of %s has %s stars', (score, stars) => expect(starsOf(score)).toBe(stars))

test.each([undefined, '', '6', '-1', 'constructor'])('the page "%s" is no section', (page) =>
  expect(sectionOf(page)).toBeUndefined(),
)
