import { orZero } from '@/foundation/money'
import type { Pavilion } from '@/foundation/records/bookWarehouse'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'

/** One leg on which a courier carries the books of a customer's order from one pavilion to another. */
export type ExpressTransOrder = { id: string } & Sparse<{
  /** The carried order. */
  orderId: string
  /** The kind of that order; see `kindNames` and `carriedKinds`. */
  orderType: Code
  /** Books on this leg, of the order's `orderBookNum`. */
  bookNum: Code
  orderBookNum: Code
  /** Volumes; a set counts as one book. */
  bookTotalNum: Code
  remark: string
  /** See `transferStatus`. */
  expressStatus: Code
  /** The kind as text. It marks a second form, whose `id` is the carried order's and whose counts follow. */
  leixin: string
  amountTotal: Code
  shareBookNo: Code
}>

export type PavilionCounts = Pavilion & Sparse<{ takeBookNum: Code; giveBookNum: Code }>

export type TakeGroup = Sparse<{
  bookWarehouseInfoAndNumBean: Pavilion & Sparse<{ orderNum: Code; bookNum: Code }>
  takeBookBean: ExpressTransOrder[]
}>

export type DeliverList = Sparse<{
  orderNum: Code
  bookNum: Code
  operateExpressTransOrders: ExpressTransOrder[]
}>

const kindNames = ['', '共享单', '借书单', '还书单', '退回', '配货单', '新书订单', '阅读卡订单', '二手订单']

/** The kinds with rules of their own. */
export const carriedKinds = { share: 1, loan: 2, return: 3, picking: 5, usedBooks: 8 } as const

const isKind = ({ orderType }: ExpressTransOrder, ...names: (keyof typeof carriedKinds)[]) =>
  names.some((name) => carriedKinds[name] === Number(orderType))

export const carriesLoan = (order: ExpressTransOrder) =>
  order.leixin ? order.leixin === '借阅单' : isKind(order, 'loan', 'return', 'picking')
export const carriesUsedBooks = (order: ExpressTransOrder) => isKind(order, 'usedBooks')
export const carriedId = (order: ExpressTransOrder) => (order.leixin ? order.id : order.orderId)

/** Shared and returned books lie in the pavilion's place for returns. */
export const hasPosition = (order: ExpressTransOrder) => isKind(order, 'share', 'return')
export const hasDoors = (order: ExpressTransOrder) => !isKind(order, 'loan', 'return')

/** `taken` by the courier; `neverBrought`: the customer hasn't left the books where they were to be taken. */
export const transferStatus = { waiting: '1', taken: '2', delivered: '3', neverBrought: '4' } as const

export const isUnderWay = ({ expressStatus }: ExpressTransOrder) =>
  String(expressStatus) === transferStatus.taken

export const kindBadge = (order: ExpressTransOrder) => ({
  name: order.leixin || (kindNames[Number(order.orderType)] ?? ''),
  tone: carriesLoan(order) ? 'badge-brand' : 'badge-price',
})

export const positionText = (returnPositionType: Code, returnPositionLattice?: string | null) =>
  ['', '共享还书格', returnPositionLattice, '共享还书篮'][Number(returnPositionType)] ?? ''

/** "2/5本(4册)": two of the order's five books, in four volumes. */
export function countText(order: ExpressTransOrder) {
  if (order.leixin) {
    if (!carriesLoan(order)) return `${orZero(order.shareBookNo)}本`
    const total = orZero(order.amountTotal)
    return total > 0 ? `${total}本(${total}册)` : `${total}本`
  }
  const books = orZero(order.bookNum)
  const ordered = orZero(order.orderBookNum)
  const volumes = orZero(order.bookTotalNum)
  const share = ordered && ordered !== books ? `${books}/${ordered}` : books
  return volumes > 0 && volumes !== books ? `${share}本(${volumes}册)` : `${share}本`
}
