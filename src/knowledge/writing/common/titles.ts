import { imgHttp } from '@/foundation/format/images'
import type { Title } from '@/foundation/records/bookCategory'
import { getData, success } from '@/foundation/request'
import { removeStorage, takeStorage } from '@/phone/storage'
import { onLoad, onShow, onUnload, usePage } from '@/runtime/pages'
import type { LinkedTitle } from '../../shared/linkedTitle'

export const photographingPicture = '/share/psing.png'

/** A linked title's cover; empty when the address only stands in for one. */
export function coverOf(booksImg?: string | null) {
  const none =
    !booksImg || [imgHttp(), 'default.png', photographingPicture].some((end) => booksImg.endsWith(end))
  return none ? '' : booksImg
}

/** The catalogue's record of a title; undefined while it has none. */
export async function lookUpTitle(categoryId?: string | null): Promise<LinkedTitle | undefined> {
  if (!categoryId) return
  const reply = await getData<Title>('/client/bookCategoryQuery/bookCategoryDetail', { categoryId }, 'wutip')
  if (!success(reply) || !reply.data) return
  const { categoryName, author, frontImgId } = reply.data
  return { categoryId, categoryName, author, booksImg: imgHttp() + (frontImgId ?? '') }
}

/** Hears the title that the picker hands back, and with `isNeedClearStorage` the one that the opener has left. */
export function onTitleChosen(take: (title: LinkedTitle) => unknown) {
  const { isReopened } = usePage()
  onLoad(({ isNeedClearStorage }) => {
    if (isNeedClearStorage === undefined && !isReopened) removeStorage('bookReviewShu')
  })
  onShow(() => {
    // Taken once: a title that the user has unlinked must not return with the next show.
    const title = takeStorage('bookReviewShu')
    if (title) take(title)
  })
  onUnload(() => removeStorage('bookReviewShu'))
}
