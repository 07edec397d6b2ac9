import { useAction } from '@/foundation/async/useAction'
import { imageAddress } from '@/foundation/format/images'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import { getStorage } from '@/phone/storage'
import type { Recommendation } from '@/sharecards/records'
import { reviewGrade } from './ratings'
import { useBookPage } from './useBookPage'
import { mustLogIn, ownReview } from './useWriting'

/** What the poster shows, and whether the reader may write on it: that becomes a review. */
export interface ShownPoster {
  sharetype: 'book' | 'bookReview'
  tushuData: Recommendation
}

/** The poster of the title, with the reader's own recommendation, or of somebody's review. */
export function usePoster() {
  const page = useBookPage()

  function show(sharetype: ShownPoster['sharetype'], data: object) {
    const { discount, rent, defaultDiscount, contentIntroduction } = page.data!
    const tushuData = { ...data, discount, rent, defaultDiscount, contentIntroduction }
    page.poster = { sharetype, tushuData }
  }

  async function yulan() {
    if (!mustLogIn() || !page.data) return
    const own = await ownReview(page)
    if (own === false) return
    const { categoryName, author, frontImgId } = page.data
    if (own) {
      const starselect = reviewGrade(own.rating)
      return show('book', { ...own, booksImg: imageAddress(own.smallImgId), starselect })
    }
    const { userImage, nickName: userName } = getStorage('userMessage') ?? {}
    show('book', {
      categoryId: page.id,
      categoryName,
      author,
      booksImg: imageAddress(frontImgId),
      userId: getStorage('userId'),
      userImage,
      userName,
      comment: '',
      starselect: -1,
      price: '',
      sharetype: 'book',
    })
  }

  function fenxian(review: BookReviews) {
    if (!mustLogIn()) return
    const booksImg = imageAddress(page.data?.frontImgId)
    show('bookReview', { ...review, booksImg, starselect: reviewGrade(review.rating), sharetype: 'shuPin' })
  }

  return { yulan: useAction(yulan), fenxian }
}
