import type { ImageValue } from '@/foundation/format/images'

/** A named, ordered list of books. */
export interface BookList {
  /** "BL" and more. */
  id: string
  /** "1" a recommendation to others, "2" what its owner wants to read */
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
  /** 3 refused, for the given reason */
  status?: number
  rejectionReason?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  createTime?: string
}
