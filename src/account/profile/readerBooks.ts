import type { ImageValue } from '@/foundation/format/images'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { openBook } from '@/foundation/navigation/openedBook'

/** A copy that a reader has shared, borrowed or donated. */
export type ReaderBook = Sparse<{
  id: string
  categoryId: string
  categoryName: string
  author: string
  smallImgId: string
  frontImgId: string
  /** Of a donation: the pavilion's photos. */
  qualifiedImg: ImageValue
  /** Of a shared copy. */
  categoryStatus: number | string
  borrowingTimes: number | string
  /** Of a borrowed copy: 2 on its way back, 5 on loan. */
  status: number | string
}>

export const booksPageSize = 12

export const querySharedBooks = (userId: string, pageNum: number, pageSize: number) =>
  getData<Rows<ReaderBook>>(
    '/client/bookShare/bookShareItemsQueryByOtherUser',
    { pageNum, pageSize, userId },
    'organizeNo',
  )

export const queryBorrowedBooks = (ownerId: string, pageNum: number, pageSize: number) =>
  getData<Rows<ReaderBook>>('/client/orderLoan/myOrderItems', { pageNum, pageSize, ownerId })

/** All of them in one answer. */
export const queryDonatedBooks = (ownerId: string) =>
  getData<ReaderBook[]>('/client/unQualifiedController/query', { queryType: 'history', dealType: 1, ownerId })

export function openTitle(book: ReaderBook) {
  if (book.categoryId || book.id) void openBook(book)
}
