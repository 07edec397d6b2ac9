import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

type Field =
  | 'id'
  | 'categoryId'
  | 'name'
  | 'categoryName'
  | 'bookName'
  | 'author'
  | 'imageUrl'
  | 'smallImgId'
  | 'frontImgId'
export type BookRow = Sparse<Record<Field, string>>

export const shownBook = (row: BookRow) => ({
  id: row.id || row.categoryId,
  name: row.name || row.categoryName || row.bookName,
  author: row.author,
  image: row.imageUrl || row.smallImgId || row.frontImgId,
})

/** Books to go with a coupon; none after a failure. */
export const suggestedBooks = async (fields: object) =>
  rowsOf(await getData<Rows<BookRow> | BookRow[]>('/client/bookCategoryQuery/recommend', fields)) ?? []
