import { twoDigits } from '@/foundation/format/text'

/** A date as the records hold it, "2024-03-05 08:07:09" in local time. */
export function timeText(moment: Date | number = Date.now()) {
  const date = new Date(moment)
  const day = [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
  return `${day} ${[date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')}`
}

export const timeOf = (text: string) => new Date(text.replaceAll('-', '/')).getTime()

const day = 24 * 60 * 60 * 1000

/** The moment that lies so many days away from now: `daysFromNow(-2)` was the day before yesterday. */
export const daysFromNow = (days: number) => timeText(Date.now() + days * day)
