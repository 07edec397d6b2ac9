import { underway } from '@/foundation/async/underway'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { imageAddress } from '@/foundation/format/images'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import { openPage } from '@/runtime/pages'
import { useBookPage, type BookPage } from './useBookPage'

/** The reader's own review of the title; nothing when there is none, false when it can't be told. */
async function ownReview(page: BookPage): Promise<BookReviews | undefined | false> {
  const fields = { categoryId: page.id, pageNum: 1, pageSize: 1 }
  const reply = await getData<Rows<BookReviews>>('/client/bookReviews/queryCurrentUserReviews', fields)
  return success(reply) && rowsOf(reply)?.[0]
}

/** Opens the editors for reviews, notes and excerpts. Reviews and notes are reloaded on return. */
export function useWriting() {
  const page = useBookPage()

  /** A new review; with "you" the reader's own one is changed when there is one. */
  async function bookReviewWrite(whose?: 'you') {
    const own = whose && (await underway(ownReview(page)))
    if (own === false) return
    const { categoryName, author } = page.data!
    const review = own
      ? { ...own, booksImg: imageAddress(own.smallImgId) }
      : { categoryId: page.id, booksImg: page.booksImg[0] ?? '', categoryName, author, from: 'bookdetails' }
    page.previewImage = true
    await openPage('/pagesmy/pages/other/bookReviewWrite', { chuandata: JSON.stringify(review) })
  }

  function noteReadWrite() {
    page.previewImage = true
    void openPage('/pagesmy/pages/other/noteReadWrite', { categoryId: page.id })
  }

  function createExcerpt() {
    if (requireLogin())
      void openPage('/pagesknowledge/pages/other/excerptCreate', { categoryName: page.data?.categoryName })
  }

  return { bookReviewWrite, noteReadWrite, createExcerpt }
}
