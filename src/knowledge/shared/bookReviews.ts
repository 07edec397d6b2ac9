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
}

/** What the recommendation poster of a review shows besides: the stars from 0 and the title's price. */
export interface ReviewPoster extends BookReviews {
  starselect: number
  discount?: Amount
  rent?: Amount
  defaultDiscount?: Amount
  contentIntroduction?: string
}

/** The index (0 to 4) of a rating's last lit star; -1 without a rating. */
export const starOf = (rating: number | string | null | undefined) =>
  Math.min(4, Math.max(-1, Math.round((Number(rating) || 0) / 2) - 1))

export const ratingOfStar = (star: number) => 2 + 2 * star
