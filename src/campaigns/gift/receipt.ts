import { momentOf, type DateText } from '@/foundation/format/dates'

/** How long ago, in its largest unit and at least a minute; empty without a time. */
export function elapsedText(receiveTime: DateText, now = Date.now()) {
  const minutes = Math.floor((now - momentOf(receiveTime)) / 60_000)
  if (Number.isNaN(minutes)) return ''
  if (minutes >= 1440) return `${Math.floor(minutes / 1440)}天`
  return minutes >= 60 ? `${Math.floor(minutes / 60)}小时` : `${Math.max(1, minutes)}分钟`
}
