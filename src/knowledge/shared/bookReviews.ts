import type { Amount } from '@/foundation/money'

/** A reader's review of a title. */
export interface BookReviews {
  /** "BR" and more. */
  id: string
  categoryId: string
  categoryName?: string
  author?: string
  /** The title's small cover. */
  smallImgId?: string
  /** 2 to 10 in steps of 2, for one to five stars */
  rating: number | string
  comment: string
  userId: string
  userName: string
  userImage?: string
  /** Seen by 1 the author, 2 everybody, 3 the circle in `privacyScope` */
  privacyStatus?: 1 | 2 | 3
  privacyScope?: string
  /** 3 refused, for the given reason */
  status?: number
  rejectionReason?: string
  like?: boolean
  likesNum?: number
  browseNum?: number
  createTime?: string
}

/** What the recommendation poster of a review shows besides: the stars from 0 and the title's price. */
export interface ReviewPoster extends BookReviews {
  starselect: number
  discount?: Amount
  rent?: Amount
  defaultDiscount?: Amount
  contentIntroduction?: string
}
