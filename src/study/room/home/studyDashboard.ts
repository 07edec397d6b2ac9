import { countOf, onefixed } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import type { PersonalBookstore } from '../../shared/personalBookstore'

export type StudyDashboard = Sparse<{
  bookstore: PersonalBookstore
  /** The sold orders by their status. */
  orderCounts: Partial<Record<`P${0 | 1 | 2 | 3 | 4}`, Code>>
  /** After-sale requests that await handling. */
  afterSaleCount: Code
}>

export const getDashboard = () => getData<StudyDashboard>('/client/personalBookstore/dashboard', {}, 'wutip')

/** `key` is the tab of the orders page. */
export const orderBuckets = ({ orderCounts: counts, afterSaleCount }: StudyDashboard) => [
  { key: 'pay', name: '待付款', count: countOf(counts?.P0) },
  { key: 'ship', name: '待发货', count: countOf(counts?.P1) },
  { key: 'selftake', name: '待自提', count: countOf(counts?.P4) },
  { key: 'express', name: '快递中', count: countOf(counts?.P2) + countOf(counts?.P3) },
  { key: 'refund', name: '售后', count: countOf(afterSaleCount) },
]

/** A score out of ten as five stars; nothing without a rating. */
export function ratingOf({ ratingScore }: PersonalBookstore) {
  if (!countOf(ratingScore)) return
  const score = onefixed(ratingScore)
  return { score, stars: Math.min(5, Math.round(Number(score) / 2)) }
}
