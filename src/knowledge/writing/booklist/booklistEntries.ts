import { titleId } from '@/foundation/records/bookCategory'
import type { Sparse } from '@/foundation/records/sparse'
import type { BookListEntry, BookListItem } from '../../shared/bookList'

/** A stored entry, a row of the picker or a newly entered title. */
export type ListedBook = Sparse<BookListItem>

/** The books as they are sent. `stored`, in an edit, are the entries that the list had. */
export function entryFields(books: readonly ListedBook[], stored?: readonly ListedBook[]) {
  const bookListItems = books.map((book): BookListEntry => ({
    categoryId: titleId(book),
    imageId: book.frontImgId || book.smallImgId || undefined,
    id: stored && (book.bookSecondItemId || ''),
  }))
  const kept = new Set(bookListItems.map(({ id }) => id))
  const gone = stored?.map((book) => book.bookSecondItemId).filter((id) => id && !kept.has(id))
  return { bookListItems, deleteItemId: gone?.join(',') || undefined }
}
