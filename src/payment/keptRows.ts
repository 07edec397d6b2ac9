import type { SettlementGroup } from '@/foundation/records/settlementHandOver'

/** A book as a basket lists it: its own id stands for the row, or for the copy. */
interface ChosenBook {
  id?: string | null
  categoryId?: string | null
  bookItemId?: string | null
  warehouseCode?: string
}

/** The checkout's groups with only those books that are among the rows; a group without any goes. */
export function keptRows(groups: SettlementGroup[], rows: readonly ChosenBook[]): SettlementGroup[] {
  const kept = (book: ChosenBook, warehouseCode: string) =>
    rows.some((row) => {
      if (row.warehouseCode && row.warehouseCode !== warehouseCode) return false
      const copy = row.bookItemId || ''
      if (copy || book.bookItemId) return (copy || row.id) === book.bookItemId
      return (row.categoryId || row.id) === (book.categoryId || book.id)
    })
  return groups
    .map((group) => ({ ...group, list: group.list.filter((book) => kept(book, group.warehouseCode)) }))
    .filter(({ list }) => list.length)
}
