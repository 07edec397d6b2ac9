import { mul, type Amount } from '../money'
import type { FinenessDiscount } from '../store'
import { isSet, type Sparse } from './sparse'

/** In what condition a used copy is. The sealed new ones (4) are sold and never lent. */
export type Fineness = 1 | 2 | 3 | 4

export const sealedNew = 4

const grades = {
  1: {
    name: '极新',
    counter: 'extremelyNew',
    miaoshu: '外观或内页干净如新、几乎无磨损、无变色、无阅读痕迹。',
  },
  2: {
    name: '较新',
    counter: 'relativelyNew',
    miaoshu: '外观有轻微磨损、内页无明显磨损或变色、有轻微阅读痕迹。',
  },
  3: {
    name: '略旧',
    counter: 'qualified',
    miaoshu: '外观有明显磨损或稍有破损、内页完好但稍有泛黄或磨损，有明显阅读痕迹。',
  },
  4: { name: '全新', counter: 'brandNew', miaoshu: '全新图书（未拆塑封）' },
} as const satisfies Record<Fineness, { name: string; counter: string; miaoshu: string }>

/** Copies for sale of each grade, and how many of them orders hold. */
export type GradeCounters = Record<`${(typeof grades)[Fineness]['counter']}${'Stock' | 'Frozen'}`, number>

/** The order in which grades are offered. */
export const gradesOffered: readonly Fineness[] = [4, 1, 2, 3]

/** The cheapest first: where a price "from" is looked up, and the grade that is meant when none was chosen. */
export const gradesByPrice: readonly Fineness[] = [3, 2, 1, 4]

const isGrade = (code: unknown): code is Fineness => Number(code) in grades

export const gradeName = (code: unknown) => (isGrade(code) ? grades[code].name : '')

/** A grade's description; an unknown grade gets that of a sealed new copy. */
export const gradeDescription = (code: unknown) => grades[isGrade(code) ? code : sealedNew].miaoshu

type Counted = Sparse<GradeCounters>

/** Copies of a grade that can be bought now, of a title or in a pavilion. */
export function freeOfGrade(row: Counted, code: Fineness) {
  const { counter } = grades[code]
  return (Number(row[`${counter}Stock`]) || 0) - (Number(row[`${counter}Frozen`]) || 0)
}

/** Used copies of all grades that can be bought now. */
export const usedCopies = (row: Counted) =>
  gradesOffered.reduce((total, code) => total + freeOfGrade(row, code), 0)

/** What a copy costs in a condition, not rounded; undefined when the price or the grade's discount is unknown. */
export function gradePrice(secondPrice: Amount, code: unknown, discounts: readonly FinenessDiscount[]) {
  const factor = discounts[Number(code) - 1]?.disCount
  return isSet(secondPrice) && isSet(factor) ? mul(secondPrice, factor) : undefined
}

/** An entry of the discount table with what the title has to offer in that condition. */
export interface GradeOffer extends FinenessDiscount {
  miaoshu?: string
  count?: number
  /** Not rounded. */
  price?: number
}

/** The discount table with one title's stock and prices added; entries of unknown grades are left unchanged. */
export function gradeOffers(
  title: Counted & { secondPrice?: Amount },
  discounts: readonly FinenessDiscount[],
): GradeOffer[] {
  return discounts.map((entry) => {
    const code = gradesOffered.find((grade) => grades[grade].name === entry.name)
    if (!code) return { ...entry }
    return {
      ...entry,
      miaoshu: grades[code].miaoshu,
      count: freeOfGrade(title, code),
      price: mul(title.secondPrice ?? 0, entry.disCount),
    }
  })
}

/** The position of the first grade with copies; -1 when there is none. */
export const firstOffered = (offers: readonly GradeOffer[]) => offers.findIndex(({ count = 0 }) => count > 0)
