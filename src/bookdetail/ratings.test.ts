/*
 * Checks the grade of an average rating and the share of each star among the reviews.
 */
import { expect, it } from 'vitest'
import { averageGrade, starlist } from './ratings'

// Ratings may come as text, and one above 10 has no grade: -1.
it.each([
  [0.5, 0],
  [2, 0],
  [6, 2],
  [7, 3],
  ['8.1', 4],
  [10, 4],
  [10.5, -1],
])('an average of %s has the grade %i', (rating, grade) => expect(averageGrade(rating)).toBe(grade))

it('tells how the reviews are spread over the stars', () => {
  const percents = (counts: [rating: number, count: number][], total: number) =>
    starlist(
      counts.map(([rating, count]) => ({ rating, count })),
      total,
    ).map(({ percent }) => percent)
  // prettier-ignore
  expect(percents([[10, 3], [6, 1]], 4)).toEqual([75, 0, 25, 0, 0])
  // The last reader with five stars has changed the review meanwhile.
  expect(percents([[8, 1]], 1)).toEqual([0, 100, 0, 0, 0])
  // A total of 0 must give zeros and not the result of dividing by it.
  expect(percents([[2, 1]], 0)).toEqual([0, 0, 0, 0, 0])
})
