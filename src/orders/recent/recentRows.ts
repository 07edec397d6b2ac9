import type { DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import type { LoanRow } from '@/loans/shared/orderLoan'
import type { LatelyOrder } from '../shared/latelyOrder'
import type { OrderNew } from '../shared/orderNew'
import type { OrderSecond } from '../shared/orderSecond'
import { entriesOf } from '../shared/orderTexts'
import { isPersonalStudyOrder } from '../shared/recentStudyOrder'
import type { PointsRow } from './pointsOrder'

export type ShareRow = LatelyOrder &
  Sparse<{
    /** 1 the sharer brings the books, 2 a courier fetches them */
    collectType: Code
    /** Books offered, and books that passed the check. */
    shareBookNo: number
    checkQualifiedNo: number
    /** Photos and titles of the copies, each followed by a comma. */
    imageId: string
    bookCategoryNames: string
    createTime: DateText
    /** The receiving pavilion's code. */
    warehouseId: string
    transFee: Amount
  }>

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

const ofType = (type: number) => (row: LatelyOrder) => Number(row.orderType) === type

const kinds: [Kind, (row: LatelyOrder) => boolean][] = [
  ['loan', ofType(2)],
  ['newBook', ofType(3)],
  ['share', ofType(1)],
  ['study', isPersonalStudyOrder],
  ['second', (row) => ofType(4)(row) && !isPersonalStudyOrder(row)],
  ['groupBuy', ofType(5)],
  ['points', ofType(6)],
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

const isIn = ({ status }: ShareRow, ...states: number[]) => states.includes(Number(status ?? NaN))

export const owesFreight = (share: ShareRow) => isIn(share, 0)

export const waitsForDropOff = (share: ShareRow) => isIn(share, 2) && Number(share.collectType) === 1

/** Until its check has ended, a share order opens its status page. */
export const isUnderWay = (share: ShareRow) => isIn(share, 0, 1, 2, 3, 4, 5, 6, 14)

export const shareCount = (share: ShareRow) =>
  isIn(share, 7, 8, 9, 10) ? share.checkQualifiedNo : share.shareBookNo

export const photographing = '拍摄中'

/** What stands in for a share order's photos; nothing when it has some to show. */
export function sharePlaceholder(share: ShareRow) {
  if (isIn(share, 7, 8) || entriesOf(share.bookCategoryNames).includes(photographing)) return '拍摄中…'
  if (entriesOf(share.imageId).length) return undefined
  return isIn(share, 9) ? '拍摄中…' : isIn(share, 12) ? '核验失败' : '暂未核验'
}
