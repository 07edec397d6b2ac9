import { fixed, orZero, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { dayLabel } from '../../common/dateTexts'

type TradeDay = Sparse<{
  tradeDate: string
  orderCount: Amount
  tradeAmount: Amount
  trade_date: string
  order_count: Amount
  trade_amount: Amount
}>

export type StudyStatistics = Sparse<{ orderCount: Amount; tradeAmount: Amount; trend: TradeDay[] }>

export const periods = [
  { value: 'today', label: '今日', days: 1 },
  { value: '7d', label: '近7天', days: 7 },
  { value: '30d', label: '近30天', days: 30 },
] as const

export type Period = (typeof periods)[number]['value']

export const metricNames = { orders: '订单数', amounts: '成交金额' }

export type Metric = keyof typeof metricNames

export function figuresOf(data?: StudyStatistics | null) {
  const days = Array.isArray(data?.trend) ? data.trend.filter(Boolean) : []
  return {
    orderCount: orZero(data?.orderCount),
    amount: fixed(orZero(data?.tradeAmount)),
    labels: days.map((day) => dayLabel(day.tradeDate ?? day.trade_date)),
    orders: days.map((day) => orZero(day.orderCount ?? day.order_count)),
    amounts: days.map((day) => orZero(day.tradeAmount ?? day.trade_amount)),
  }
}

export type Figures = ReturnType<typeof figuresOf>

/** The values of the chart's three lines, from the top. */
export function scaleOf(series: number[], metric: Metric) {
  const most = Math.max(0, ...series)
  const top = metric === 'orders' ? Math.max(4, Math.ceil(most)) : Math.max(100, Math.ceil(most / 100) * 100)
  return [top, Math.round(top / 2), 0] as const
}
