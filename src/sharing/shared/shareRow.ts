import { entriesOf } from '@/shell/orders/orderTexts'
import { isSelfDelivered, isShareIn, type BookShare } from './bookShare'

export const waitsForDropOff = (share?: BookShare) => isShareIn(share, 'waiting') && isSelfDelivered(share)

/** In place of a cover or a title that is not there yet. */
export const photographing = '拍摄中'

/** What stands in for a share order's covers in a list; nothing when it has some to show. */
export function sharePlaceholder(share: BookShare) {
  if (isShareIn(share, 'audited', 'labelled') || entriesOf(share.bookCategoryNames).includes(photographing))
    return '拍摄中…'
  if (entriesOf(share.imageId).length) return undefined
  return isShareIn(share, 'shared') ? '拍摄中…' : isShareIn(share, 'checkFailed') ? '核验失败' : '暂未核验'
}
