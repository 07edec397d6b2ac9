import { bookTypes, borrowableCopies } from '@/foundation/records/bookCategory'
import { levelOf } from '@/shell/titleCard/titleRow'
import type { BookFields, PageBook } from '../../shared/organizePageClient'

/** How many copies of a title the pavilions of a page have to lend, or to sell used. */
export function bookStock(book: Omit<PageBook, 'id'>, bookType: BookFields['bookType']) {
  const used = Number(bookType) === bookTypes.used
  const count = Math.max(0, used ? Number(book.secondAvailable) || 0 : borrowableCopies(book))
  const unit = Number(book.bookNum) > 1 ? '套' : '本'
  return { level: levelOf(count), text: count > 5 ? '图书充足' : `${count}${unit}${used ? '可选' : '可借'}` }
}
