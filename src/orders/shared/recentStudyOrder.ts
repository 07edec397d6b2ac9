import type { ImageValue } from '@/foundation/format/images'
import { fixed } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { statusTone, type Code } from '@/foundation/status/statusNames'
import { buyerOrderAddress, openStudyOrder, openStudyReview } from './openStudyOrder'
import { entriesOf } from '@/shell/orders/orderTexts'
import {
  badgeOfKey,
  firstImage,
  isRefundClosedOrder,
  isReviewed,
  isStudySource,
  isStudyType,
  keyOfCode,
  keyOfNumber,
  listedKey,
  studyDelivery,
  studyItems,
  studyStatusNames,
  type StudyOrder,
  type StudyOrderItem,
} from './studyOrder'

type Nested =
  'personalBookstoreOrder' | 'personalOrder' | 'orderPersonalBookstore' | 'orderSecondBook' | 'order'

/** A study order among the recent orders: its fields stand on the row, or in a nested record that wins. */
type RecentRow = StudyOrder &
  Sparse<
    Record<Nested, StudyOrder> &
      Record<'totalQuantity' | 'amount' | 'quantity', Code> &
      Record<'orderItem' | 'orderProduct', StudyOrderItem> & { productImages: ImageValue }
  >

const ownRecord = (row: RecentRow) =>
  row.personalBookstoreOrder ?? row.personalOrder ?? row.orderPersonalBookstore

const merged = (row: RecentRow): RecentRow => ({
  ...row,
  ...(ownRecord(row) ?? row.orderSecondBook ?? row.order),
})

/** Takes a recent order of any kind. */
export function isPersonalStudyOrder(row: object) {
  const { orderType } = row as RecentRow
  const order = merged(row)
  const bySource = isStudySource(order)
  if (bySource !== undefined) return bySource
  if (ownRecord(row) || isStudyType(orderType) || keyOfCode(order.status)) return true
  const mayBeStudy = [4, 7].includes(Number(orderType))
  const hasSeller = !!order.sellerUserId || Array.isArray(order.items)
  return mayBeStudy && !!order.bookstoreId && hasSeller
}

const statusNames: Record<string, string> = { ...studyStatusNames, refund: '售后处理中' }

function personalStudyStatusKey(order: StudyOrder) {
  const own = String(order.statusKey || order.status)
  return (
    listedKey(order) ??
    (Object.hasOwn(statusNames, own) ? own : (keyOfCode(own) ?? keyOfNumber(own) ?? 'ship'))
  )
}

function personalStudyAction(order: StudyOrder, key: string) {
  if (key === 'done') return isReviewed(order) ? '查看评价' : '去评价'
  return { pay: '立即支付', selftake: '查看自提信息', refund: '查看售后进度' }[key] ?? '查看订单'
}

/** What the row of a study order shows among the recent orders. `price` and `cover` may be empty. */
export function personalStudyRow(row: object) {
  const order = merged(row)
  const items = studyItems(order)
  const first = items[0] ?? order.orderItem ?? order.orderProduct ?? {}
  const statusKey = personalStudyStatusKey(order)

  const lines = items.map(
    ({ productName, quantity }) =>
      `${productName || '订单商品'}${Number(quantity) > 1 ? ` ×${quantity}` : ''}`,
  )
  const pieces = items.reduce((sum, { quantity }) => sum + (Number(quantity ?? 1) || 0), 0)
  const quantity = [order.totalQuantity, order.amount, order.quantity, pieces].map(Number).find(Boolean) ?? 1
  const { payAmount, productAmount, totalPay, orderFee, amountMoney } = order
  const price = [
    payAmount,
    productAmount,
    totalPay,
    orderFee,
    amountMoney,
    first.totalAmount,
    first.salePrice,
  ].find(isSet)
  const { productImages, goodsImg, productImg, bookImg, bookImgs } = order

  return {
    id: order.id ?? order.orderId ?? '',
    statusKey,
    statusText: isRefundClosedOrder(order) ? '已退款' : statusNames[statusKey]!,
    /** The classes of its badge. */
    tone: statusTone(badgeOfKey(statusKey)),
    productName: lines.join('、') || first.productName || entriesOf(order.bookCategoryNames)[0] || '订单商品',
    cover: firstImage(
      [first.productImages, first.images, productImages, goodsImg, productImg, bookImg, bookImgs].find(isSet),
    ),
    deliveryText: studyDelivery(order) + (quantity > 1 ? ` · ${quantity}件` : ''),
    price: price === undefined ? '' : fixed(price),
    action: personalStudyAction(order, statusKey),
  }
}

/** A tap on the row. */
export function goRoutePersonalStudy(row: object) {
  const order = merged(row)
  return openStudyOrder(buyerOrderAddress(order, personalStudyStatusKey(order)))
}

/** A tap on the row's button. */
export function onPersonalStudyAction(row: object) {
  const order = merged(row)
  return personalStudyStatusKey(order) === 'done' ? openStudyReview(order) : goRoutePersonalStudy(row)
}
