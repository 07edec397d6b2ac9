import { dateMillis, type Moment } from '@/foundation/format/dates'

/** Fills YYYY, MM, M, DD, D, HH and mm of the pattern in local time; `otherwise` when it is no date. */
export function dateText(value: Moment, pattern: string, otherwise = '') {
  const millis = dateMillis(value)
  if (!millis) return otherwise
  const date = new Date(millis)
  const [M, D, H, m] = [date.getMonth() + 1, date.getDate(), date.getHours(), date.getMinutes()]
  const parts: Record<string, number> = { Y: date.getFullYear(), M, D, H, m }
  return pattern.replace(/YYYY|MM?|DD?|HH|mm/g, (mark) => String(parts[mark[0]!]).padStart(mark.length, '0'))
}

const asItCame = (value: Moment) => String(value ?? '')

/** "2024-03-05 09:07" */
export const formatDate = (value: Moment, otherwise = '') => dateText(value, 'YYYY-MM-DD HH:mm', otherwise)

/** "03-05 09:07" */
export const shortDate = (value: Moment) => dateText(value, 'MM-DD HH:mm')

/** "2024年03月05日", under a review. */
export const reviewDate = (value: Moment) => dateText(value, 'YYYY年MM月DD日', asItCame(value))

/** "5月6日" */
export const monthDay = (value: Moment) => dateText(value, 'M月D日', asItCame(value))

/** "5/6", on the axis of a chart. */
export const dayLabel = (value: Moment) =>
  dateText(value, 'M/D', asItCame(value).slice(5, 10).replace('-', '/'))

export const isSameDay = (one: Moment, other: Moment) =>
  dateText(one, 'YYYYMMDD') === dateText(other, 'YYYYMMDD')

/** In the list of chats: "09:05" today, else "3-7". */
export const chatRowTime = (value: Moment, now = Date.now()) =>
  dateText(value, isSameDay(value, now) ? 'HH:mm' : 'M-D')

/** Above a chat message: "今天 09:05", "3月7日 09:05", "2023年3月7日 09:05". */
export function messageTime(value: Moment, now = Date.now()) {
  if (isSameDay(value, now)) return dateText(value, '今天 HH:mm')
  const year = dateText(value, 'YYYY') === dateText(now, 'YYYY') ? '' : 'YYYY年'
  return dateText(value, `${year}M月D日 HH:mm`)
}
