/*
 * Builds the record that a recommendation card starts from. It asks the server for one review by
 * the current user under the title's category id and merges it with the title's terms; without a
 * review it fills a blank record from the title and the stored user.
 */
import { imageAddress } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'
import { gradeOf, type Recommendation } from './records'

type Title = Omit<Recommendation, 'id' | 'comment'> & Sparse<{ frontImgId: string }>
type Review = Recommendation & Sparse<{ smallImgId: string; rating: Amount }>

/** The card's record for a title: the user's review, or a blank one. Nothing when the reviews can't be read. */
export async function ownRecommendation(title: Title): Promise<Recommendation | undefined> {
  const { categoryId, categoryName, author, discount, rent, defaultDiscount, contentIntroduction } = title
  const fields = { categoryId, pageNum: 1, pageSize: 1 }
  const reviews = rowsOf(await getData<Rows<Review>>('/client/bookReviews/queryCurrentUserReviews', fields))
  if (!reviews) return
  const terms = { discount, rent, defaultDiscount, contentIntroduction }
  const [own] = reviews
  if (own) {
    // A rating of 10 gives (10 - 2) / 2 = 4 and one of 2 gives 0; a result without a status
    // becomes -1.
    const starselect = gradeOf({ starselect: (Number(own.rating) - 2) / 2 })
    // The title's terms come after the review's fields and so replace them, even with undefined.
    return { ...own, ...terms, booksImg: imageAddress(own.smallImgId), starselect }
  }
  const { userImage, nickName: userName } = getStorage('userMessage') ?? {}
  const booksImg = imageAddress(title.frontImgId)
  return {
    categoryId,
    categoryName,
    author,
    ...terms,
    booksImg,
    userImage,
    userName,
    comment: '',
    starselect: -1,
  }
}
