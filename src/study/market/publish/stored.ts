import type { StudyBook } from './books/bookEntry'

declare module '@/phone/storage' {
  interface Stored {
    /** A title that the seller has just added to the catalogue; the publish page takes it. */
    createdStudyBook: StudyBook & { complete: true }
  }
}
