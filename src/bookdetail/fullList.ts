import { openPage } from '@/runtime/pages'
import type { BookPage } from './useBookPage'

/** Opens the book page once more, where it shows one list only: all reviews or all notes. */
export function openFullList(page: BookPage, list: 'bookpinMore' | 'noteReadMore') {
  page.previewImage = true
  void openPage('/pageshome/pages/bookDetails', { [list]: true, falai: JSON.stringify(page.falai) })
}
