import { bookTypes, type BookType } from '@/foundation/records/bookCategory'
import { store } from '@/foundation/store'

/** What a search asks for, and where. */
export interface Search {
  /** The words. */
  searchTitle: string
  /** Of a scanned barcode that several titles share. */
  isbnCode: string
  /** Only in this pavilion. */
  pavilion?: { warehouseId: string; warehouseType: string; organizeId: string }
}

/** The kinds of results, those of books first. */
export const searchTabs = { ...bookTypes, readers: 3, pavilions: 4, activities: 6, posts: 7 } as const
export type SearchTab = (typeof searchTabs)[keyof typeof searchTabs]

interface Labelled {
  tab: SearchTab
  name: string
}

/** New books have no label: only a caller leads there. */
const everywhere: Labelled[] = [
  { tab: 0, name: '共享书' },
  { tab: 2, name: '二手书' },
  { tab: 3, name: '书友' },
  { tab: 4, name: '书阁' },
]
const inPavilion: Labelled[] = [
  { tab: 0, name: '共享书' },
  { tab: 2, name: '二手书' },
  { tab: 6, name: '活动' },
  { tab: 7, name: '知圈' },
]
export const labelledTabs = ({ pavilion }: Search) => (pavilion ? inPavilion : everywhere)

/** What pavilions are asked for, without the page. */
export const pavilionFields = ({ searchTitle }: Search) => ({
  warehouse: searchTitle,
  warehouseTypeArr: '1,2,3,4',
})

/** The request for titles, without its page. */
export function titleQuestion({ searchTitle, isbnCode, pavilion }: Search, booktype: BookType) {
  if (booktype === bookTypes.new)
    return ['/client/newBookCategory/query', { searchName: searchTitle }] as const
  const used = booktype === bookTypes.used && 6
  const place = pavilion
    ? { type: used || 5, warehouseCode: pavilion.warehouseId, regionId: store.quyu }
    : { type: used || 1 }
  const fields = { searchName: searchTitle, isbnCode, stock: 1, ...place }
  return ['/client/bookCategoryQuery/query', fields] as const
}
