import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { titleId, type Title } from '@/foundation/records/bookCategory'
import { rowsOf } from '@/foundation/request/rowsOf'
import {
  bookListDetail,
  bookListItems,
  type BookList,
  type BookListEntry,
  type BookListItem,
} from '../../shared/bookList'

export const mostBooks = 9

/** A book while its list is edited: a catalogue row, a typed title or a stored entry. */
export type ListBook = Title & { bookSecondItemId?: string }

export const nameOf = (book: ListBook) => book.categoryName || book.userPutCategoryName || ''

const pictureOf = (book: ListBook) => book.frontImgId || book.smallImgId || ''

/** A book as an update sends it; an empty `id` makes a new entry. */
export const keptEntry = (book: ListBook): BookListEntry => ({
  userPutCategoryName: book.userPutCategoryName || '',
  categoryId: titleId(book),
  imageId: pictureOf(book),
  id: book.bookSecondItemId || '',
})

export const newEntry = (book: ListBook): BookListEntry => ({
  userPutCategoryName: book.userPutCategoryName || undefined,
  categoryId: titleId(book),
  imageId: pictureOf(book),
})

/** Without a cover a book goes by its name, which the list shows in the cover's place. */
export function chosenBook(row: Title): ListBook {
  if (row.categoryName && row.frontImgId) return row
  const { categoryName, author, frontImgId, id, categoryId } = row
  return {
    userPutCategoryName: categoryName ?? '',
    author: author ?? '',
    frontImgId: frontImgId ?? '',
    id: id ?? '',
    categoryId: categoryId ?? '',
  }
}

/** Where entries have no id, a typed title goes by its text. */
const keyOf = ({ bookSecondItemId, userPutCategoryName }: ListBook) => bookSecondItemId || userPutCategoryName

/**
 * The entries as an update sends them, with `book` in the place of a typed title, which may have moved since it was
 * tapped. Undefined when it has been removed.
 */
export function linkedEntries(items: readonly ListBook[], typed: ListBook, book: ListBook) {
  const place = items.findIndex((item) => keyOf(item) === keyOf(typed))
  const linked = { ...book, bookSecondItemId: typed.bookSecondItemId }
  return place < 0 ? undefined : items.map((item, at) => keptEntry(at === place ? linked : item))
}

/** Set by the list's page while the link page is open above it. */
export const linking: { editBookInfo?: (book: ListBook) => unknown } = {}

/** A reading list with its entries. A failed load leaves what was there. */
export function useReadingList(bookListId: string) {
  const list = shallowRef<Partial<BookList>>()
  const items = ref<BookListItem[]>([])
  const failed = ref(false)
  const newest = latest()

  async function ask() {
    const detail = bookListId ? (await bookListDetail(bookListId)).data : undefined
    return { detail, rows: detail ? rowsOf(await bookListItems(bookListId)) : undefined }
  }

  async function load() {
    failed.value = false
    const answer = await newest(ask())
    if (!answer) return
    failed.value = !answer.rows
    if (!answer.detail || !answer.rows) return
    list.value = answer.detail
    items.value = answer.rows
  }

  return { list, items, failed, load }
}
