import { momentOf, type DateText } from '@/foundation/format/dates'
import { fixed, orZero, type Amount } from '@/foundation/money'

export const chartSize = 8

export interface ChartMovement {
  date: DateText
  name: string
  amount: Amount
  /** What the account held afterwards. */
  after: Amount
}

export interface ChartPoint {
  category: string
  value: number
  tooltip: string[]
}

function monthAndDay(text: DateText) {
  const date = new Date(momentOf(text))
  return Number.isNaN(date.getTime()) ? '' : `${date.getMonth() + 1}/${date.getDate()}`
}

/** The latest movements, given newest first, from left to right. A short history starts at 0. */
export function chartPoints(series: string, movements: ChartMovement[]): ChartPoint[] {
  const points = movements
    .slice(0, chartSize)
    .reverse()
    .map(({ date, name, amount, after }) => ({
      category: monthAndDay(date),
      value: Math.max(0, orZero(after)),
      tooltip: [monthAndDay(date), `${name} : ${fixed(amount)}`, `${series} : ${fixed(orZero(after))}`],
    }))
  if (!points.length || points.length === chartSize) return points
  return [{ category: '0', value: 0, tooltip: [`${series} : 0.00`] }, ...points]
}
