import {
  canBorrow,
  canBuy,
  isAvailable,
  isProduct,
  type BookBasketCategory,
  type NewBookRow,
} from '../bookBasket'
import { normalizeCollectTypeKey, productField } from '../haowu'
import { canGoTogether, type StudyRoomGroup } from '../studyCart'

/** A row with the pavilion under which the basket lists it. */
export type PlacedRow = BookBasketCategory & { warehouse: string; warehouseCode: string }

/** What the reader has chosen, by where it comes from. */
export interface Chosen {
  /** Books and products of pavilions, as they stand in the basket. */
  rows: readonly PlacedRow[]
  newBooks: readonly NewBookRow[]
  /** Personal studies with their chosen goods only. */
  rooms: readonly StudyRoomGroup[]
  /** Copies of members-only pavilions, which the phone keeps. */
  phone: number
}

const mixedPavilions = '不同书阁类型，暂不支持合并下单'

const hasOwn = ({ rows, newBooks }: Chosen) => rows.length + newBooks.length > 0

/** Why the selection can't be borrowed together; nothing when it can. */
export function borrowRefusal(chosen: Chosen): string | undefined {
  const { rows, newBooks, rooms, phone } = chosen
  if (rooms.length) return '个人书房商品不支持借阅'
  if (phone && hasOwn(chosen)) return mixedPavilions
  if (rows.some(isProduct)) return '商品不支持借阅'
  const canAll = !newBooks.length && rows.every(canBorrow)
  if (!canAll) return '当前选中列表内存在不可借阅的图书'
}

/** Why the selection can't be bought together. A checkout takes one kind of thing. */
export function purchaseRefusal(chosen: Chosen): string | undefined {
  const { rows, newBooks, rooms, phone } = chosen
  if (rooms.length) {
    if (hasOwn(chosen) || phone) return '个人书房商品请单独购买'
    if (rooms.length > 1) return '不同个人书房的商品请分开购买'
    return canGoTogether(rooms[0]!.products) ? undefined : differentDelivery
  }
  if (phone) return hasOwn(chosen) ? mixedPavilions : '内部书阁图书暂不支持购买'
  const products = rows.filter(isProduct)
  if (products.length) {
    if (products.length < rows.length || newBooks.length) return '商品与图书暂不支持合并下单'
    return productRefusal(products)
  }
  if (newBooks.length && rows.length) return '新书请单独购买'
  if (!rows.every(canBuy)) return '当前选中列表内存在不可购买的图书'
}

export const differentDelivery = '所选商品配送方式不一致，请分开购买'

function productRefusal(products: readonly PlacedRow[]) {
  const differ = (read: (row: PlacedRow) => string) => new Set(products.map(read)).size > 1
  if (!products.every(isAvailable)) return '当前选中商品存在不可购买商品'
  if (differ((row) => normalizeCollectTypeKey(productField(row, 'collectType'))))
    return '当前选中商品配送方式不一致'
  if (differ(({ warehouseCode }) => warehouseCode)) return '商品暂不支持跨书阁合并下单'
}
