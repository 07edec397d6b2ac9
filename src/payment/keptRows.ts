import type { SettlementGroup } from '@/foundation/records/settlementHandOver'

/** A book as a basket lists it: its own id stands for the row, or for the copy. */
interface ChosenBook {
  id?: string | null
  categoryId?: string | null
  bookItemId?: string | null
  warehouseCode?: string
}

function isSame(row: ChosenBook, book: ChosenBook, warehouseCode: string) {
  if (row.warehouseCode && row.warehouseCode !== warehouseCode) return false
  const copy = row.bookItemId || ''
  if (copy || book.bookItemId) return (copy || row.id) === book.bookItemId
  return (row.categoryId || row.id) === (book.categoryId || book.id)
}

/** The checkout's groups with only those books that are among the rows; a group without any goes. */
export function keptRows(groups: SettlementGroup[], rows: readonly ChosenBook[]): SettlementGroup[] {
  const left = [...rows]
  /** Each row keeps one book: a basket may list the same title twice. */
  function kept(book: ChosenBook, warehouseCode: string) {
    const at = left.findIndex((row) => isSame(row, book, warehouseCode))
    return at >= 0 && left.splice(at, 1).length > 0
  }
  return groups
    .map((group) => ({ ...group, list: group.list.filter((book) => kept(book, group.warehouseCode)) }))
    .filter(({ list }) => list.length)
}
