import type { ListBook } from './reading/readingList'

declare module '@/phone/storage' {
  interface Stored {
    /** A typed title of a reading list, and the book that was chosen in its place. */
    linkedTitle: { typed: ListBook; book: ListBook }
  }
}
