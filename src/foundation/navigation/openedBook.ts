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

/** Opens the page of a book from a list. The page begins with the cover that the reader has tapped. */
export function openBook(title: OpenedBook, query: QueryInput = {}, open = openPage) {
  opened = title
  return open('/pageshome/pages/bookDetails', { ...query, id: idOf(title) })
}

/** What is known of a title before the server has answered, if it was just tapped. */
export const openedBook = (id: string) => (opened && idOf(opened) === id ? opened : undefined)
