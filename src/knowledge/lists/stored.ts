import type { BookListItem } from '../shared/bookList'
import type { ListBook } from './reading/readingList'

declare module '@/phone/storage' {
  interface Stored {
    /** The typed title of a reading list that is being linked, and the book chosen for it. */
    linking: { entry: BookListItem; book?: ListBook }
  }
}
