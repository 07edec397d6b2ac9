import type { Amount } from '@/foundation/money'

/** Grades go from 0, one star, to 4, five stars; -1 is none. */
const isGrade = (grade: number) => Number.isInteger(grade) && grade >= 0 && grade <= 4

/** Of the service's own score, which goes up to 10. */
export function serviceGrade(score: Amount) {
  const value = Number(score)
  if (!(value <= 10)) return -1
  return Math.min(4, Math.max(0, Math.floor(value) - 5))
}

/** Of a reader's review, whose rating goes from 2 to 10 in steps of 2. */
export function reviewGrade(rating: Amount) {
  const grade = (Number(rating) - 2) / 2
  return isGrade(grade) ? grade : -1
}

/** Of what readers think on average, which goes up to 10. */
export function averageGrade(rating: Amount) {
  const grade = Math.max(1, Math.ceil(Number(rating) / 2)) - 1
  return isGrade(grade) ? grade : -1
}

export interface RatingCount {
  /** As in a review. */
  rating: number | string
  /** Reviews with this rating. */
  count: number
}

/** For five stars down to one: how many percent of all reviews gave them. */
export const starlist = (counts: RatingCount[], total: number) =>
  [5, 4, 3, 2, 1].map((count) => {
    const found = counts.find(({ rating }) => reviewGrade(rating) + 1 === count)
    return { count, percent: found && total > 0 ? Math.min(100, (found.count / total) * 100) : 0 }
  })
