import type { ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'

/** A knowledge post of a reader: everything but reviews and booklists. */
export interface BookNote {
  /** "BN" and more. */
  id: string
  /** 1 reading note, 2 creation, 3 pictures, 4 excerpt */
  noteType: 1 | 2 | 3 | 4
  title?: string
  comment: string
  /** Up to nine pictures; the first is the cover. */
  imageId?: ImageValue
  userId: string
  userName: string
  userImage?: string
  /** The book that it is about. */
  categoryId?: string
  categoryName?: string
  author?: string
  frontImgId?: string
  /** The attachment, and the name under which its author picked it. */
  fileId?: string
  fileName?: string
  /** The attachment is 1 free, 2 paid. */
  paymentType?: 1 | 2
  downloadAmount?: Amount
  /** Seen by 1 the author, 2 everybody, 3 the circle in `privacyScope` */
  privacyStatus?: 1 | 2 | 3
  privacyScope?: string
  /** 3 refused, for the given reason */
  status?: number
  rejectionReason?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  updateTime?: string
}

/** The purchase of a note's attachment. */
export interface OrderNote {
  id: string
  noteTitle: string
  amount: number
  orderTime: string
}
