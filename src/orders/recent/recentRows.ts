import type { Sparse } from '@/foundation/records/sparse'
import type { LoanRow } from '@/loans/shared/orderLoan'
import type { BookShare } from '@/sharing/shared/bookShare'
import type { LatelyOrder } from '../shared/latelyOrder'
import type { OrderNew } from '../shared/orderNew'
import type { OrderSecond } from '../shared/orderSecond'
import { isPersonalStudyOrder } from '../shared/recentStudyOrder'
import { recentTypes } from '../shared/recentTypes'
import type { PointsRow } from './pointsOrder'

export type ShareRow = LatelyOrder & BookShare

export type SecondRow = OrderSecond & Sparse<{ bookImgs: string; bookCategoryNames: string }>

interface Orders {
  loan: LoanRow
  newBook: OrderNew
  share: ShareRow
  study: LatelyOrder
  second: SecondRow
  groupBuy: OrderNew
  points: PointsRow
}
type Kind = keyof Orders

/** One card of the list. `index` is the position of its row. */
export type RecentCard = { [K in Kind]: { id: string; kind: K; order: Orders[K]; index: number } }[Kind]

const ofType = (name: keyof typeof recentTypes) => (row: LatelyOrder) =>
  Number(row.orderType) === recentTypes[name]

const kinds: [Kind, (row: LatelyOrder) => boolean][] = [
  ['loan', ofType('loan')],
  ['newBook', ofType('newBook')],
  ['share', ofType('share')],
  ['study', isPersonalStudyOrder],
  ['second', (row) => ofType('usedBook')(row) && !isPersonalStudyOrder(row)],
  ['groupBuy', ofType('groupBuy')],
  ['points', ofType('mall')],
]

/** Among the recent orders a loan names its pavilion `warehouseId`. */
const asLoan = (row: LatelyOrder & { warehouseId?: string }) => ({ ...row, warehouseCode: row.warehouseId })

export const recentCards = (rows: readonly LatelyOrder[]) =>
  rows.flatMap((row, index) =>
    kinds
      .filter(([, holds]) => holds(row))
      .map(([kind]) => {
        const order = kind === 'loan' ? asLoan(row) : row
        return { id: `${kind}:${row.id ?? index}`, kind, order, index } as RecentCard
      }),
  )
