import type { ImageValue } from '@/foundation/format/images'
import { get, getData } from '@/foundation/request'

export * from './readStatus'

/** A named, ordered list of books. */
export interface BookList {
  /** "BL" and more. */
  id: string
  /** See `listTypes`. */
  listType: '1' | '2'
  title: string
  description?: string
  /** Tag names joined by commas. */
  tags?: string
  /** A cover for each book; "@@@@" and a typed title stand for a book without one. */
  imageId?: ImageValue
  itemNum: number
  finishReadNum?: number
  userId: string
  userName: string
  userImage?: string
  privacyStatus?: 1 | 2
  /** See `postStatus`. */
  status?: number
  rejectionReason?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  createTime?: string
}

/** A book of a booklist, as it is read. */
export interface BookListItem {
  /** The catalogue title; none for a typed one. */
  id?: string
  /** The entry's own id. */
  bookSecondItemId: string
  categoryId?: string
  /** A title that the reader typed because the catalogue lacks it. */
  userPutCategoryName?: string
  itemSort?: number
  categoryName?: string
  author?: string
  imageId?: ImageValue
  smallImgId?: string
  frontImgId?: string
  /** 3: the title's record is complete */
  status?: number
  recommendation?: string
  audioId?: string
  /** Seconds. */
  audioDuration?: number
  /** See `readStatus`. */
  readStatus?: 1 | 2
  readFinishTime?: string
}

export const hasCatalogueCover = ({ status }: BookListItem) => Number(status) === 3

/** A book of a booklist, as it is written in `bookListItems`. */
export interface BookListEntry {
  /** In an update, the `bookSecondItemId` of an entry to keep; empty for a new one. */
  id?: string
  categoryId?: string
  imageId?: string
  userPutCategoryName?: string
  itemSort?: number
}

interface BookTag {
  id: string
  tagName: string
}

export const bookListDetail = (id: string) => getData<BookList>('/client/bookList/detail', { id })

export const bookListItems = (bookListId: string) =>
  getData<{ list: BookListItem[] }>('/client/bookListItem/query', { bookListId })

export const bookTags = () => get<BookTag[]>('/client/BookTags/queryWithOutPage')
