import type { Amount } from '@/foundation/money'
import { openPage } from '@/runtime/pages'

/** The query of the trade chat. */
export interface TradeChatLink {
  /** The side of the user who opens it. */
  role: 'buyer' | 'seller'
  peerUserId: string
  /** The name and picture address shown for the other user. */
  peer: string
  avatar?: string
  roomId?: string
  /** About an order: its id, status key and delivery mode. */
  orderId?: string
  status?: string
  mode?: string
  /** About a listing. */
  productId?: string
  /** The name, price text and cover address of the goods. */
  product?: string
  price?: Amount
  cover?: string
}

export const openTradeChat = (link: TradeChatLink) => openPage('/pagesstudy/pages/tradeChat', { ...link })
