import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { allParameters } from '@/foundation/request/parameters'
import { rowsIn } from '@/foundation/request/rowsOf'

/** Scores from `min` up to, but without, `max`. */
type ScoreRange = Sparse<{ min: Amount; max: Amount }>
type ChildGrade = ScoreRange & Sparse<{ childGradeNum: Amount }>

/** A grade of the knowledge score, which is not the mall's points. */
export type PointGrade = ScoreRange &
  Sparse<{
    /** The level from which its badge is unlocked. */
    grade: Amount
    title: string
    imageId: string
    childGrades: ChildGrade[]
  }>

const holds = ({ min, max }: ScoreRange, point: number) => Number(min) <= point && point < Number(max)

/** Where a score stands: its grade, its sub-level (-1 when none holds it) and how far it has come in that, 0 to 1. */
export function standingOf(grades: PointGrade[], point: number) {
  const last = grades.length - 1
  const holding = grades.findIndex((one) => holds(one, point))
  const grade = point >= Number(grades[last]?.max) ? last : Math.max(0, holding)
  const levels = rowsIn(grades[grade]?.childGrades)
  const beyond = grade === last && point >= Number(levels.at(-1)?.max)
  const level = beyond ? levels.length - 1 : levels.findIndex((one) => holds(one, point))
  const { min, max } = levels[level] ?? {}
  const ratio = Math.min(1, (point - Number(min)) / (Number(max) - Number(min))) || 0
  return { grade, level, ratio }
}

export const rangeText = ({ min, max }: ScoreRange) => `${min ?? ''}-${max ?? ''}`

const ruleTitles = {
  scRShareOneBookScore: '共享一本书：',
  scRBorrowOneBookScore: '借阅一本书：',
  scRShareOneNoteScore: '发布一条知识：',
  scRNoteOnceLikedScore: '知识被点赞一次：',
  scRMaxOneNoteLikedScore: '知识点赞积分上限：',
}

/** How the score is earned. The reply holds all parameters, whichever are named. */
export async function gradeRules() {
  const scores = await allParameters({
    additionalProp1: 'scRShareOneBookScore',
    additionalProp2: 'scRShareBookBorrowedOnceScore',
    additionalProp3: 'scRDonateOneBookScore',
  })
  return Object.entries(ruleTitles).flatMap(([name, title]) =>
    (scores[name] ?? '') === '' ? [] : { title, count: `${scores[name]}分` },
  )
}
