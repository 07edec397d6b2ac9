import type { LinkedTitle } from '../shared/linkedTitle'

declare module '@/phone/storage' {
  interface Stored {
    /** The title handed to the writer of a note, an excerpt or a review. */
    bookReviewShu: LinkedTitle
  }
}
