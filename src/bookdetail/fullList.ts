import { onHide, openPage, topPage } from '@/runtime/pages'
import type { BookPage } from './useBookPage'

/** Opens the book page once more, where it shows one list only: all reviews or all notes. */
export function openFullList(page: BookPage, list: 'bookpinMore' | 'noteReadMore') {
  page.previewImage = true
  void openPage('/pageshome/pages/bookDetails', { [list]: true, falai: JSON.stringify(page.falai) })
}

/** Where a reader only looks at a post or its author, or at nothing while the app is in the back. */
const looking = new Set([
  'pageshome/pages/bookReviewDetail',
  'pageshome/pages/noteDetail',
  'pageshome/pages/other/persionCenter',
  'pageshome/pages/bookDetails',
])

/** Tells who comes back to a full list and should find it as it was: the same rows at the same place. */
export function useFullListKept(page: BookPage) {
  let kept = false
  onHide(() => (kept = (page.bookpinMore || page.noteReadMore) && looking.has(topPage()?.route ?? '')))
  return () => kept && !!page.data
}
