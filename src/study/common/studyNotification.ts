import type { DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { studyStatus } from '@/orders/shared/studyOrder'
import { addressOf, type PageAddress } from '@/runtime/pages'

export type NoticeCategory = 'order' | 'afterSale' | 'platform'

/** A notice of the study's message centre. */
export type StudyNotification = Sparse<{
  id: Code
  category: string
  /** What it is about: "chat", "order", "afterSale", "listing", "violation", "appeal", "settlement", "withdrawal" */
  targetType: string
  eventType: string
  /** The id of that subject. */
  businessId: Code
  orderId: Code
  listingId: Code
  violationId: Code
  roomId: Code
  peerUserId: Code
  /** Whether the user is the seller in it. */
  seller: boolean | Code
  status: Code
  title: string
  content: string
  time: DateText
}>

const usualTargets: Record<string, string> = { order: 'order', afterSale: 'afterSale', platform: 'violation' }

/** The page that shows a notice's subject, for `openStudyOrder`; empty when there is none. */
export function noticeTarget(notice?: StudyNotification | null, category = ''): PageAddress | '' {
  const id = notice?.businessId || notice?.orderId
  if (!notice || !id) return ''
  const orderId = notice.orderId || id
  const isSeller = ['true', '1'].includes(String(notice.seller))
  switch (notice.targetType || usualTargets[category]) {
    case 'chat':
      return addressOf('pagesstudy/pages/tradeChat', {
        roomId: notice.roomId || id,
        peerUserId: notice.peerUserId ?? '',
      })
    case 'afterSale':
      return addressOf(isSeller ? 'pagesstudy/pages/afterSale' : 'pagesstudy/pages/refundApply', {
        afterSaleId: id,
        orderId,
      })
    case 'order':
      return addressOf('pagesstudy/pages/orderDetail', { role: isSeller ? 'seller' : 'buyer', id: orderId })
    case 'listing':
      return addressOf('pagesstudy/pages/productDetail', { owner: 1, id: notice.listingId || id })
    case 'violation':
    case 'appeal':
      return addressOf('pagesstudy/pages/roomStatus', { violationId: notice.violationId || id })
    case 'settlement':
      return addressOf('pagesmy/pages/balance/balanceIndex', { source: 'personalStudy' })
    case 'withdrawal':
      return addressOf('pagesmy/pages/balance/transactionRecharge', {
        source: 'personalStudy',
        distinguish: true,
        id,
      })
    default:
      return ''
  }
}

export function noticeTitle(notice?: StudyNotification | null, fallback = '') {
  if (notice?.targetType === 'order' || notice?.category === 'order') {
    if (notice.eventType === 'ORDER_CLOSED' || notice.status === studyStatus.closed) return '订单已取消'
    if (notice.title === '订单待付款') return '订单待支付'
  }
  return notice?.title || fallback
}
