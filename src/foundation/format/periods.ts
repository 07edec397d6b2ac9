import { twoDigits } from './text'

export const periods = [
  { name: '本周', dateType: 'benzhou' },
  { name: '上周', dateType: 'shangzhou' },
  { name: '本月', dateType: 'benyue' },
  { name: '上月', dateType: 'shangyue' },
  { name: '本季度', dateType: 'benjidu' },
  { name: '上季度', dateType: 'shangjidu' },
  { name: '本年', dateType: 'bennian' },
  { name: '上年', dateType: 'shangnian' },
  { name: '自定义', dateType: 'zidingyi' },
] as const

export type DateType = (typeof periods)[number]['dateType']

export const dayText = (date: Date) =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()].map(twoDigits).join('-')

/** The first and the last day of a period; nothing for a custom one. Weeks begin on Monday. */
export function periodDays(
  dateType: DateType,
  today = new Date(),
): [first: string, last: string] | undefined {
  if (dateType === 'zidingyi') return
  const [year, month] = [today.getFullYear(), today.getMonth()]
  const monday = today.getDate() - ((today.getDay() + 6) % 7)
  const quarter = month - (month % 3)
  const day = (inMonth: number, date: number) => dayText(new Date(year, inMonth, date))
  const now = dayText(today)
  const days = {
    benzhou: [day(month, monday), now],
    shangzhou: [day(month, monday - 7), day(month, monday - 1)],
    benyue: [day(month, 1), now],
    shangyue: [day(month - 1, 1), day(month, 0)],
    benjidu: [day(quarter, 1), now],
    shangjidu: [day(quarter - 3, 1), day(quarter, 0)],
    bennian: [day(0, 1), now],
    shangnian: [day(-12, 1), day(0, 0)],
  } satisfies Record<string, [string, string]>
  return days[dateType]
}
