import type { DateType } from '@/foundation/format/periods'

/** What the filters of the ledger and of the beans have in common. */
export interface HistoryFilter {
  direction?: 'all' | 'out' | 'in'
  dateType?: DateType
  /** Of a custom period, as year-month-day. */
  timeStart: string
  timeEnd: string
  /** As typed. */
  amountLow: string
  amountHigh: string
}

export interface Chip<Value> {
  name: string
  value: Value
}

export const emptyFilter = (): HistoryFilter => ({
  timeStart: '',
  timeEnd: '',
  amountLow: '',
  amountHigh: '',
})

export const directions: Chip<HistoryFilter['direction']>[] = [
  { name: '全部', value: 'all' },
  { name: '支出', value: 'out' },
  { name: '收入', value: 'in' },
]

/** Why a filter can't be applied, or nothing. `unit` names what the amounts are. */
export function filterFault(
  { dateType, timeStart, timeEnd, amountLow, amountHigh }: HistoryFilter,
  unit: '金额' | '豆',
) {
  if (amountLow && amountHigh && Number(amountLow) >= Number(amountHigh))
    return unit === '豆' ? '最低豆需小于最高豆' : '最低金额需小于最高金额'
  if (dateType !== 'zidingyi') return
  if (!timeStart || !timeEnd) return '请选择开始和结束时间'
  if (timeEnd < timeStart) return '开始时间需小于结束时间'
}

export const narrows = ({ direction = 'all', dateType, amountLow, amountHigh }: HistoryFilter) =>
  direction !== 'all' || !!(dateType || amountLow || amountHigh)
