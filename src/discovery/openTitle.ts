import { openBook, type OpenedBook } from '@/foundation/navigation/openedBook'
import { bookTypes, type BookType } from '@/foundation/records/bookCategory'
import { showToast } from '@/runtime/overlays'

/** Opens the book page by the row's own `id`, also when the row carries a `categoryId`. */
export function openTitle(title: OpenedBook, booktype: BookType = bookTypes.loan) {
  if (title.id) return openBook({ ...title, categoryId: null }, { booktype })
  showToast('图书信息加载失败，请刷新重试')
}
