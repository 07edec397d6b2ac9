import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { openTradeChat, type TradeChatLink } from '../../common/tradeChatLink'
import { lineOf, productOf, type StudyOrder } from '../record/studyOrder'

type Link = Omit<TradeChatLink, 'peerUserId'> & { peerUserId?: string | null }

/** Opens the trade chat about an order, for which one line stands: by default the first. */
export function contactAbout(order: StudyOrder, { peerUserId, ...link }: Link, lineId?: string | null) {
  if (!peerUserId) return showToast(link.role === 'buyer' ? '卖家信息不完整' : '买家信息不完整')
  const { name, price, cover } = productOf(order, lineOf(order, lineId))
  return openTradeChat({ orderId: order.id ?? '', product: name, price, cover, peerUserId, ...link })
}

export const openLogistics = ({ id }: StudyOrder) =>
  openPage('/pagesshare/pages/logistics', { shareId: id ?? '', orderType: 11 })
