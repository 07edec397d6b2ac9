import { imageAddress } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import { openStudyOrder } from '@/orders/shared/openStudyOrder'
import { inAfterSale, modeOf, sellerKeyOfCode, type StudyOrder } from '@/orders/shared/studyOrder'
import { showToast } from '@/runtime/overlays'
import { addressOf, openPage } from '@/runtime/pages'
import type { TradeChatLink } from '../../common/tradeChatLink'

/** The order or listing that a chat is about. */
export type ChatSubject = Pick<
  TradeChatLink,
  'orderId' | 'status' | 'mode' | 'productId' | 'product' | 'price' | 'cover'
>

type SoldOrder = StudyOrder & { buyerUserId?: Code }

export function subjectOfOrder(order: SoldOrder): ChatSubject {
  const item = order.items?.[0]
  return {
    orderId: String(order.id ?? ''),
    status: inAfterSale(order) ? 'refund' : (sellerKeyOfCode(order.status) ?? 'ship'),
    mode: modeOf(order),
    productId: item?.listingId ?? '',
    product: item?.productName || `${order.items?.length ?? 0}件商品`,
    price: fixed(item?.totalAmount || order.productAmount || order.payAmount || 0),
    cover: imageAddress(item?.productImages),
  }
}

/** What that user has bought from the signed-in seller, among the first 100 orders. */
export async function sellerContext(peerUserId: string) {
  const fields = { seller: true, pageNum: 1, pageSize: 100 }
  const reply = await getData<Rows<SoldOrder>>('/client/personalBookstore/order/list', fields, 'wutip')
  const order = rowsOf(reply)?.find(({ buyerUserId }) => String(buyerUserId) === peerUserId)
  return order && subjectOfOrder(order)
}

export function openSubject({ orderId: id, status, mode, productId, product }: ChatSubject, role: string) {
  if (id) {
    const query = role === 'buyer' ? { role, id } : { status: status || 'ship', id, mode: mode || undefined }
    return openStudyOrder(addressOf('pagesstudy/pages/orderDetail', query))
  }
  if (productId) return openPage('/pagesstudy/pages/productDetail', { id: productId })
  showToast(`当前商品：${product}`)
}
