import { getStorage } from '@/phone/storage'
import { addressOf, onShareAppMessage, onShareTimeline } from '@/runtime/pages'
import { queryText } from '@/runtime/routeTable'
import type { BookPage } from './useBookPage'

/** What others get when the page is shared: a link that names the reader who shared it. */
export function usePageShare(page: BookPage) {
  const content = () => ({ title: page.data?.categoryName ?? '', imageUrl: page.booksImg[0] })
  const link = () => ({
    from: 'share',
    id: page.id,
    inviterShareBookNo: getStorage('userMessage')?.shareBookNo ?? '',
  })
  onShareAppMessage(() => ({ ...content(), path: addressOf('pageshome/pages/bookDetails', link()) }))
  onShareTimeline(() => ({ ...content(), query: queryText({ loginStatus: true, ...link() }) }))
}
