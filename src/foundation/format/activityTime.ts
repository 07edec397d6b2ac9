import { dateMillis, minutePart, type Moment } from './dates'
import { twoDigits } from './text'

const written = /^(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?: (\d{1,2}):(\d{1,2}))?/

/** "03/08 周六 14:30" in local time; without the clock when the value names only a day. */
export function activityTimeText(value: Moment) {
  if (!value) return ''
  const [, year, month, day, hours, minutes] = written.exec(minutePart(value)) ?? []
  const date = year
    ? new Date(Number(year), Number(month) - 1, Number(day), Number(hours ?? 0), Number(minutes ?? 0))
    : new Date(dateMillis(value) || NaN)
  if (Number.isNaN(date.getTime())) return minutePart(value).replaceAll('-', '/')
  const text = `${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())} 周${'日一二三四五六'[date.getDay()]}`
  return year && !hours ? text : `${text} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`
}

/** The same in parts: "03/08", "周六" and "14:30". */
export const activityTimes = ({ activityTime }: { activityTime?: Moment }) =>
  activityTimeText(activityTime).split(' ').filter(Boolean)
