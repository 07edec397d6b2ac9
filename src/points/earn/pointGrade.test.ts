import { expect, test } from 'vitest'
import { standingOf } from './pointGrade'

const gradeOf = (...bounds: number[]) => ({
  min: bounds[0],
  max: String(bounds[3]),
  childGrades: [0, 1, 2].map((place) => ({ min: bounds[place], max: bounds[place + 1] })),
})
const grades = [gradeOf(0, 30, 60, 100), gradeOf(100, 200, 250, 300), gradeOf(300, 500, 700, 1000)]

test.each([
  [0, { grade: 0, level: 0, ratio: 0 }],
  [100, { grade: 1, level: 0, ratio: 0 }],
  [150, { grade: 1, level: 0, ratio: 0.5 }],
  [1000, { grade: 2, level: 2, ratio: 1 }],
  [5000, { grade: 2, level: 2, ratio: 1 }],
  [-5, { grade: 0, level: -1, ratio: 0 }],
])('a score of %i stands at %j', (point, standing) => {
  expect(standingOf(grades, point)).toEqual(standing)
})
