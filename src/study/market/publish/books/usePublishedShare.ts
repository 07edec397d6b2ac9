/*
 * Keeps one share picture for the books last published and hands it to the page's share message.
 * Each new set of books starts a drawing, whose local path ends up in `publishedShareImage`; while
 * that is empty, asking to share draws again instead of sharing. The counter `token` tells the
 * latest drawing from those it has overtaken.
 */
import { onScopeDispose, ref } from 'vue'
import { removeLocalFile } from '@/phone/localFiles'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { onShareAppMessage } from '@/runtime/pages'
import { useLocalFile } from '@/sharecards/kit/useLocalFile'
import { studyPlatform } from '../../../common/studyPlatform'
import { drawPublishedBookShare, publishedBookShare } from '../../shareCards/publishedBookShare'
import { productShare, type PublishedProduct } from '../../shareCards/productShare'

/** Draws and shares the card of the books just published. */
export function usePublishedShare() {
  let publishedBooks: PublishedProduct[] = []
  let token = 0
  const publishedShareImage = useLocalFile()
  const preparing = ref(false)

  async function preparePublishedShare() {
    // Two drawings can overlap. If this one is 1 and `token` has reached 2 when it ends, its file
    // is removed and the newer drawing's state stays untouched.
    const own = ++token
    publishedShareImage.value = ''
    preparing.value = publishedBooks.length > 0
    if (!preparing.value) return
    const path = await drawPublishedBookShare(publishedBooks).catch(() => '')
    if (own !== token) return removeLocalFile(path)
    preparing.value = false
    publishedShareImage.value = path
    if (!path) showToast('分享图片生成失败，请点击重试')
  }

  function setPublished(books: PublishedProduct[]) {
    publishedBooks = books
    void preparePublishedShare()
  }

  async function sharePublished() {
    if (preparing.value) return
    await (publishedShareImage.value ? studyPlatform.shareCurrentPage() : preparePublishedShare())
  }

  // Raising the counter makes a drawing that is still running count as overtaken, so its file is
  // removed when it arrives.
  onScopeDispose(() => void token++)
  onShareAppMessage(() => {
    if (!publishedBooks.length) return productShare()
    const { userId, shareBookNo } = getStorage('userMessage') ?? {}
    const sharer = { userId: userId || getStorage('userId'), shareBookNo }
    return publishedBookShare(publishedBooks, sharer, publishedShareImage.value)
  })

  return { preparing, setPublished, sharePublished }
}
