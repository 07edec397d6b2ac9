import { isByCourier, isReportedMissing, isShareIn, type BookShare } from '../../shared/bookShare'

/** What the status page tells the sharer first. */
export function statusTip(share: BookShare) {
  // The page stays open when the time for the drop-off runs out.
  if (isShareIn(share, 'cancelled')) return '共享单已取消'
  if (isByCourier(share)) {
    if (isShareIn(share, 'waiting')) return '快递人员将尽快取走图书，请您耐心等待'
    if (isShareIn(share, 'freightDue')) return '请您尽快支付运费，以便于尽快送至书阁'
    return isShareIn(share, 'inTransit') ? '正在快马加鞭送至书阁中...' : '书阁已收到您的图书，正在核验中...'
  }
  if (isReportedMissing(share)) return `书阁未收到图书！原因：${share.unReceivedReason}`
  if (isShareIn(share, 'waiting')) return '请将图书送至书阁后，并拍照'
  return isShareIn(share, 'droppedOff')
    ? '书阁正在确认您的图书，请耐心等待'
    : '书阁已确认收到您的图书，正在核验中...'
}

/** The books have not reached the pavilion yet. */
export const isOnItsWay = (share?: BookShare) => isShareIn(share, 'freightDue', 'inTransit', 'waiting')
