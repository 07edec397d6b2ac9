// An order as a card of the seller's list.
import { isSet } from '@/foundation/records/sparse'
import {
  inAfterSale,
  isRefundClosedOrder,
  isSelfPickup,
  isStudyOrderIn,
  isTimedOutOrder,
  modeOf,
  sellerKeyOfCode,
} from '@/orders/shared/studyOrder'
import { orderBuyerName } from '../../common/masking'
import { hasSellerFreightDue, linesOf, money, productRow, type StudyOrder } from '../record/studyOrder'

export const tabs = [
  { key: 'all', name: '全部' },
  { key: 'pay', name: '待支付' },
  { key: 'ship', name: '待发货' },
  { key: 'express', name: '快递中' },
  { key: 'selftake', name: '待自提' },
  { key: 'done', name: '已完成' },
  { key: 'closed', name: '已取消' },
  { key: 'refund', name: '售后' },
]

/** The detail's two keys for a parcel share one tab. */
const tabKey = (key?: string) => (key === 'pickup' || key === 'receive' ? 'express' : key)
const listKey = ({ status }: StudyOrder) => tabKey(sellerKeyOfCode(status))

/** The place of the tab that a query names. */
export function tabOf(key?: string) {
  const place = tabs.findIndex((tab) => tab.key === tabKey(key))
  return Math.max(0, place)
}

function mapStatus(order: StudyOrder, tab: string): [key: string, text: string] {
  const owesFreight = hasSellerFreightDue(order)
  if (isStudyOrderIn(order, 'closed') && !owesFreight)
    return ['closed', isRefundClosedOrder(order) ? '已退款' : '已取消']
  if (tab === 'refund' || inAfterSale(order)) return ['refund', '售后处理中']
  if (owesFreight) return ['freight', '待支付运费']
  const known = tabs.find(({ key }) => key === listKey(order))
  return known ? [known.key, known.name] : ['all', String(order.status || '未知状态')]
}

function deliveryText(order: StudyOrder) {
  if (isSelfPickup(order)) return '到店自提'
  const key = listKey(order)
  return key === 'express' ? '快递配送 · 快递中' : key === 'done' ? '快递配送 · 已发货' : '快递配送'
}

function noticeOf(order: StudyOrder) {
  if (Number(order.returnFreightDue) > 0) return `退货运费待支付 ¥${money(order.returnFreightDue)}`
  const isExpired = isStudyOrderIn(order, 'unpaid') && isTimedOutOrder({ ...order, statusKey: null })
  return isExpired ? '支付已超时，等待系统取消订单' : ''
}

export function mapOrder(order: StudyOrder, tab: string) {
  const [status, statusText] = mapStatus(order, tab)
  const lines = linesOf(order)
  const products = lines.map(productRow)
  return {
    id: order.id ?? '',
    status,
    statusText,
    buyer: orderBuyerName(order) || '买家',
    products,
    totalQuantity: products.reduce((sum, { quantity }) => sum + quantity, 0),
    name: lines[0]?.productName || `${lines.length}件商品`,
    price: money([order.payAmount, order.productAmount].find(isSet)),
    delivery: deliveryText(order),
    mode: modeOf(order),
    notice: noticeOf(order),
  }
}
