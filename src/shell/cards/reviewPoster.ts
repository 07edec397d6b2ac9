import { imageAddress } from '@/foundation/format/images'
import { getData, success } from '@/foundation/request'
import type { BookReviews, ReviewPoster } from '@/knowledge/shared/bookReviews'

/** Zero-based index of the last filled star. */
export const gradeOf = ({ rating }: BookReviews) => (Number(rating) - 2) / 2

/** A review with what its poster shows of the book; undefined when the book can't be read. */
export async function reviewPoster(review: BookReviews) {
  const reply = await getData<Partial<ReviewPoster>>('/client/bookCategoryQuery/bookCategoryDetail', {
    categoryId: review.categoryId,
  })
  if (!success(reply)) return undefined
  const { discount, rent, defaultDiscount, contentIntroduction } = reply.data ?? {}
  const book = {
    booksImg: imageAddress(review.smallImgId),
    discount,
    rent,
    defaultDiscount,
    contentIntroduction,
  }
  return { ...review, ...book, starselect: gradeOf(review) }
}
