import { entriesOf } from '@/shell/orders/orderTexts'
import {
  bookCountOf,
  hasPassedCheck,
  isReportedMissing,
  isSelfDelivered,
  isShareIn,
  volumeCountOf,
  type BookShare,
} from './bookShare'

export const waitsForDropOff = (share?: BookShare) => isShareIn(share, 'waiting') && isSelfDelivered(share)

/** "10本", and "10本（12册）" where sets make more volumes than books. */
export function countsText(share: BookShare) {
  const volumes = volumeCountOf(share)
  return `${bookCountOf(share) ?? 0}本${volumes ? `（${volumes}册）` : ''}`
}

/** What a sharer must not overlook: books that were not found, or not taken. Empty when there are none. */
export function shareNotice(share: BookShare) {
  if (isReportedMissing(share)) return '书阁未收到图书'
  const { shareBookNo, checkQualifiedNo } = share
  const isShort = checkQualifiedNo != null && Number(checkQualifiedNo) < Number(shareBookNo)
  return hasPassedCheck(share) && isShort ? `送来${shareBookNo}本，通过${countsText(share)}` : ''
}

/** In place of a cover or a title that is not there yet. */
export const photographing = '拍摄中'

/** What stands in for a share order's covers in a list; nothing when it has some to show. */
export function sharePlaceholder(share: BookShare) {
  if (isShareIn(share, 'audited', 'labelled') || entriesOf(share.bookCategoryNames).includes(photographing))
    return '拍摄中…'
  if (entriesOf(share.imageId).length) return undefined
  return isShareIn(share, 'shared') ? '拍摄中…' : isShareIn(share, 'checkFailed') ? '核验失败' : '暂未核验'
}
