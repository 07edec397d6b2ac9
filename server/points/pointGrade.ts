// The knowledge score `user.point` and its grades; the mall's points are in pointsLedger.ts.
import { emblem } from '../account/userMessengerGrade'
import { records } from '../framework/records'
import { get, paged } from '../framework/routes'
import { timeText } from '../framework/time'
import { keepPicture } from '../records/uploads'

declare module '../framework/records' {
  interface Db {
    pointGrades: PointGrade[]
  }
}

interface PointGrade {
  grade: number
  title: string
  imageId: string
  min: number
  max: number
  childGrades: { childGradeNum: number; min: number; max: number }[]
}

/**
 * Each `min` repeats the `max` of the grade before, so the ranges join without a gap. Keep that
 * when changing a bound.
 */
const grades: [title: string, min: number, max: number, ...colors: string[]][] = [
  ['书童', 0, 90, '#2FB59E', '#066457'],
  ['秀才', 90, 300, '#3D8BFD', '#173F9C'],
  ['举人', 300, 900, '#8B6CF0', '#45289E'],
  ['贡士', 900, 2400, '#F59A23', '#A83800'],
  ['进士', 2400, 6000, '#E75356', '#8C1D22'],
  ['状元', 6000, 15000, '#C68A00', '#5C3F00'],
]

records('pointGrades', (db) =>
  grades.map(([title, min, max, ...colors], index) => {
    // Every grade falls into three equal parts, numbered on across the grades. The second, 90 to
    // 300, has steps of 70: its children are 4 (90 to 160), 5 (160 to 230) and 6 (230 to 300).
    const step = (max - min) / 3
    return {
      grade: 3 * index + 1,
      title,
      min,
      max,
      imageId: keepPicture(db, `point-grade-${index + 1}`, () => emblem(colors, 120, 120, 60, 60, 62)),
      childGrades: [0, 1, 2].map((place) => ({
        childGradeNum: 3 * index + place + 1,
        min: min + place * step,
        max: min + (place + 1) * step,
      })),
    }
  }),
)

get('/client/pointGrade/query', ({ db }) => db.pointGrades)

const deeds = [
  ['共享一本书', 10],
  ['借阅一本书', 5],
  ['发布一条知识', 5],
  ['知识被点赞', 1],
] as const

/** A history that adds up to the user's score. */
get('/client/pointGrade/pointHistoryQuery', ({ db, user, fields }) => {
  const rows = []
  // Deals out the score over the deeds in turn until none is left. A score of 12 gives rows of 10
  // and 2, the last one cut by `Math.min`. Each further row is dated earlier, so the list runs
  // from newest to oldest.
  for (let left = user.point; left > 0;) {
    const [info, worth]: readonly [string, number] = deeds[rows.length % deeds.length]!
    const score = Math.min(left, worth)
    rows.push({ info, score, createTime: timeText(db.madeAt - (rows.length + 1) * 101_000_000) })
    left -= score
  }
  return paged(rows, fields)
})
