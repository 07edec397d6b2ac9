import type { HistoryFilter } from '../filter/historyFilter'
import { periodDays } from '@/foundation/format/periods'

export function beanFields(filter: HistoryFilter, today = new Date()) {
  const { direction = 'all', dateType, timeStart, timeEnd, amountLow, amountHigh } = filter
  const days = dateType && (periodDays(dateType, today) ?? [timeStart, timeEnd])
  return {
    type: { all: '', out: 3, in: 4 }[direction],
    dates: days && `${days[0]} 00:00:00_${days[1]} 23:59:59`,
    amounts: amountLow || amountHigh ? `${amountLow}_${amountHigh}` : undefined,
  }
}
