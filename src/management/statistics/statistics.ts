import { getMonthFrist, getMonthLast, time } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import type { DateRange } from '@/shell/components/dateRangePicker.vue'

export type OperationRow = Sparse<{
  id: string
  /** Books in a share order. */
  shareBookNo: number
  /** Books in a loan or a sale. */
  amountTotal: number
  vipType: number | string
  type: number | string
}>

export const periods = ['本月', '上月', '本年', '上年', '自定义']
export const customPeriod = 4

/** The days of a period. The server is used to the first of January without leading zeros. */
export function rangeOf(period: number, custom?: DateRange): DateRange {
  const today = time('', 'day')
  const year = new Date().getFullYear()
  const fixed = [
    { startTime: getMonthFrist(1), endTime: today },
    { startTime: getMonthFrist(0), endTime: getMonthLast(0) },
    { startTime: `${year}-1-1`, endTime: today },
    { startTime: `${year - 1}-1-1`, endTime: `${year - 1}-12-31` },
  ]
  return fixed[period] ?? custom ?? { startTime: today, endTime: today }
}

export const wholeDays = ({ startTime, endTime }: DateRange) => ({
  startTime: `${startTime} 00:00:00`,
  endTime: `${endTime} 23:59:59`,
})

function orderTimes(range: DateRange) {
  const { startTime, endTime } = wholeDays(range)
  return { orderTimes: `${startTime}_${endTime}` }
}

const books = (count?: number | null) => (count === null || count === undefined ? '' : `${count}本`)
const vipNames = ['', 'SVIP', 'VIP']
const planNames = ['', '季卡', '半年卡', '年卡', '月卡']

interface Kind {
  name: string
  path: string
  bounds: (range: DateRange) => object
  unit: string
  /** What stands at the right of a row. */
  describe: (row: OperationRow) => string
}

export const shares: Kind = {
  name: '共享',
  path: '/client/applet/bookShare/queryOperationInfo',
  bounds: wholeDays,
  unit: '本',
  describe: ({ shareBookNo }) => books(shareBookNo),
}

const orders = { bounds: orderTimes, unit: '单', describe: (row: OperationRow) => books(row.amountTotal) }

export const kinds: Kind[] = [
  shares,
  { name: '借阅', path: '/client/applet/orderLoan/queryLoan', ...orders },
  { name: '二手书', path: '/client/applet/orderSecond/query', ...orders },
  {
    name: '会员',
    path: '/client/applet/orderVip/queryOperationInfo',
    bounds: wholeDays,
    unit: '单',
    describe: ({ vipType, type }) => (vipNames[Number(vipType)] ?? '') + (planNames[Number(type)] ?? ''),
  },
]
