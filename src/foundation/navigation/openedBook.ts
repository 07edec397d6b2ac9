import { openPage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'

/** What a list already shows of a title. */
export interface OpenedBook {
  id?: string | null
  categoryId?: string | null
  categoryName?: string | null
  author?: string | null
  smallImgId?: string | null
  frontImgId?: string | null
}

let opened: OpenedBook | undefined

const idOf = ({ categoryId, id }: OpenedBook) => categoryId || id

/** Opens a book's page and remembers the row, so that the page can show its cover before the response arrives. */
export function openBook(title: OpenedBook, query: QueryInput = {}, open = openPage) {
  opened = title
  return open('/pageshome/pages/bookDetails', { ...query, id: idOf(title) })
}

/** The row passed to `openBook`, if it is this title. */
export const openedBook = (id: string) => (opened && idOf(opened) === id ? opened : undefined)
