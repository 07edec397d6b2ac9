import type { ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import { getData } from '@/foundation/request'
import type { NoteType } from './noteTypes'

export * from './noteTypes'

/** A knowledge post of a reader: everything but reviews and booklists. */
export interface BookNote {
  /** "BN" and more. */
  id: string
  noteType: NoteType
  title?: string
  comment: string
  /** Up to nine pictures; the first is the cover. */
  imageId?: ImageValue
  /** An excerpt's poster style, as JSON. */
  imageStyle?: string
  userId: string
  userName: string
  userImage?: string
  /** The book that it is about. */
  categoryId?: string
  categoryName?: string
  author?: string
  /** The book's cover: `frontImgId` in the detail, `booksImg` as the note's writer sent it. */
  frontImgId?: string
  booksImg?: string
  /** The attachment, and the name under which its author picked it. */
  fileId?: string
  fileName?: string
  /** Where the attachment lay on its author's phone; of no use anywhere else. */
  filepath?: string
  /** Of the attachment, see `fileTypes`. */
  paymentType?: 1 | 2
  downloadAmount?: Amount
  /** See `privacyStatus`. */
  privacyStatus?: 1 | 2 | 3
  privacyScope?: string
  /** See `postStatus`. */
  status?: number
  rejectionReason?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  createTime?: string
  updateTime?: string
  regionId?: string
  organizeId?: string
}

export const noteDetail = (id: string) => getData<BookNote>('/client/bookNote/detail', { id })

/** How an excerpt written by hand is dressed; stored with it as `imageStyle`. */
export interface PosterStyle {
  /** The fill of the text box, and the colour of its text. */
  background: string
  color: string
  /** The index of the tone. */
  chooseIndex: number
  /** The box's opacity in per cent. */
  toumin: number
  /** The address of the book's cover, which is the default background. */
  moren?: string
  /** The image id of the reader's own background. */
  genhuan?: string
  comment?: string
  author?: string
  /** Whether the cover is the background. */
  mr?: boolean
}

/** The purchase of a note's attachment. */
export interface OrderNote {
  id: string
  noteTitle: string
  amount: number
  orderTime: string
}
