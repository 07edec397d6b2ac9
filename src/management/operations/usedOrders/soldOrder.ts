import type { DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { openPage } from '@/runtime/pages'
import { entriesOf } from '@/shell/orders/orderTexts'

/** A purchase of used copies, as its pavilion sees it. */
export type SoldOrder = { id: string } & Sparse<{
  status: Code
  userId: string
  remark: string
  orderTime: DateText
  orderFinishTime: DateText
  /** The following come only in lists. */
  amountTotal: Code
  bookImgs: string
  bookCategoryNames: string
}>

/** Unpaid orders are in no tab. */
export const soldTabs = [
  { name: '全部', statusArr: '2,3,4,5,6,7,8,9,10,11' },
  { name: '待自取', statusArr: '8' },
  { name: '已完成', statusArr: '7' },
  { name: '待配货', statusArr: '2' },
  { name: '配货中', statusArr: '3' },
  { name: '快递中', statusArr: '4,5,6' },
  { name: '已取消', statusArr: '9' },
  { name: '配货失败', statusArr: '10' },
  { name: '部分配货失败', statusArr: '11' },
]

const byCourier = { name: '快递中', tone: 'badge-brand' }

const states: Record<string, { name: string; tone: string }> = {
  1: { name: '待支付', tone: 'badge-price' },
  2: { name: '待配货', tone: 'badge-price' },
  3: { name: '配货中', tone: 'badge-brand' },
  4: byCourier,
  5: byCourier,
  6: byCourier,
  7: { name: '已完成', tone: 'badge-success' },
  8: { name: '待自取', tone: 'badge-brand' },
  9: { name: '已取消', tone: 'badge-soft' },
  10: { name: '配货失败', tone: 'badge-danger' },
  11: { name: '部分配货失败', tone: 'badge-danger' },
}

export const soldState = ({ status }: SoldOrder) => states[status ?? ''] ?? { name: '', tone: '' }
export const awaitsPicking = (status: Code) => [2, 3].includes(Number(status))

/** The covers that exist; with fewer than two, the first book stands for the order, by its title if need be. */
export function coverGroup({ bookImgs, bookCategoryNames }: SoldOrder) {
  const entries = entriesOf(bookImgs)
  const covers = entries.filter(Boolean)
  return covers.length > 1 ? { covers } : { covers: entries.slice(0, 1), titles: bookCategoryNames }
}

export const toPicking = (warehouseCode?: string) =>
  openPage('/pagesmanagement/bookMatching/BookMatching', { warehouseCode })
