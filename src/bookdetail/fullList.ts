import { onHide, openPage, topPage } from '@/runtime/pages'
import type { BookPage } from './useBookPage'

/** Opens the book page once more, where it shows one list only: all reviews or all notes. */
export function openFullList(page: BookPage, list: 'bookpinMore' | 'noteReadMore') {
  page.previewImage = true
  void openPage('/pageshome/pages/bookDetails', { [list]: true, falai: JSON.stringify(page.falai) })
}

/** Pages that change no post. The book page itself is on top when the app goes to the background. */
const looking = new Set([
  'pageshome/pages/bookReviewDetail',
  'pageshome/pages/noteDetail',
  'pageshome/pages/other/persionCenter',
  'pageshome/pages/bookDetails',
])

/** Whether a full list should keep its rows and scroll position when it is shown again. */
export function useFullListKept(page: BookPage) {
  let kept = false
  onHide(() => (kept = (page.bookpinMore || page.noteReadMore) && looking.has(topPage()?.route ?? '')))
  return () => kept && !!page.data
}
