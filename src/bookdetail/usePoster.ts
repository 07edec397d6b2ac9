import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { imageAddress } from '@/foundation/format/images'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import { ownRecommendation } from '@/sharecards/ownRecommendation'
import { reviewGrade } from './ratings'
import { known, useBookPage, type ShownPoster } from './useBookPage'

/** The poster of the title, with the reader's own recommendation, or of somebody's review. */
export function usePoster() {
  const page = useBookPage()

  function show(sharetype: ShownPoster['sharetype'], data: object) {
    const { discount, rent, defaultDiscount, contentIntroduction } = page.data!
    const tushuData = { ...data, discount, rent, defaultDiscount, contentIntroduction }
    page.poster = { sharetype, tushuData }
  }

  async function recommendation() {
    await known(page)
    // Without a title the page already shows its error state.
    return page.data && ownRecommendation({ ...page.data, categoryId: page.id })
  }

  async function yulan() {
    if (!requireLogin()) return
    const tushuData = await underway(recommendation())
    if (tushuData) page.poster = { sharetype: 'book', tushuData }
  }

  function fenxian(review: BookReviews) {
    if (!requireLogin()) return
    const booksImg = imageAddress(page.data?.frontImgId)
    show('bookReview', { ...review, booksImg, starselect: reviewGrade(review.rating), sharetype: 'shuPin' })
  }

  return { yulan: useAction(yulan), fenxian }
}
