import type { ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { entriesOf, type Entries } from '@/shell/orders/orderTexts'
import { isSecondIn, secondTabs } from '../../shared/orderSecond'
import {
  firstImage,
  isRefundClosedOrder,
  isReviewed,
  isStudyOrderIn,
  isStudySource,
  isStudyType,
  isTimedOutOrder,
  keyOfCode,
  keyOfNumber,
  listedKey,
  studyDelivery,
  studyItems,
  studyStatusNames,
  type StudyOrder,
} from '../../shared/studyOrder'

type Texts =
  | 'warehouseName'
  | 'warehouse'
  | 'warehouseInfoName'
  | 'warehouseCode'
  | 'orderLoanId'
  | 'studyName'
  | 'bookroomName'
  | 'storeName'
  | 'sellerName'
  | 'seller_user_id'
  | 'bookName'
  | 'bookNames'
  | 'goodsName'
  | 'productName'
  | 'deliveryText'
  | 'logisticsText'
  | 'expressNo'

/** A row of the used-order query: a purchase from a pavilion or from a personal study. */
export type ApiOrder = StudyOrder & { id: string } & Sparse<
    Record<Texts, string> & { amount: Code; cover: ImageValue }
  >

interface Product {
  productName: string
  cover: string
  quantity?: number
}

/** Both kinds in the one shape that the list shows. */
export interface UsedRow extends Product {
  id: string
  status?: Code
  isStudy: boolean
  statusKey: string
  statusText: string
  sellerName: string
  sellerUserId: string
  products: Product[]
  deliveryText: string
  logisticsText: string
  tip: string
  productAmount: Amount
  price: Amount
  paidAmount: Amount
  amountLabel: string
  raw: ApiOrder
}

export const usedTabs = [
  { name: '全部', key: 'all' },
  ...Object.entries(studyStatusNames).map(([key, name]) => ({ name, key })),
  { name: '售后', key: 'refund' },
]

const studyNames: Record<string, string> = { ...studyStatusNames, refund: '退款/售后处理中' }
const usedNames: Record<string, string> = { ...studyNames, pay: '待付款', closed: '已关闭' }

const isStudyOrder = (order: ApiOrder) =>
  isStudySource(order) ?? (isStudyType(order.orderType) || !!keyOfCode(order.status))

const secondKeyOf = (order: ApiOrder) =>
  Object.entries(secondTabs).find(([, names = []]) => isSecondIn(order, ...names))?.[0] ?? 'closed'

function studyOrderStatus(order: ApiOrder) {
  return (
    listedKey(order) ??
    (isTimedOutOrder(order) ? 'closed' : order.statusKey || keyOfNumber(order.status) || 'ship')
  )
}

function normalizeUsedOrder(raw: ApiOrder): UsedRow {
  const statusKey = secondKeyOf(raw)
  // A reading card may cover it all.
  const price = isSet(raw.totalPay) ? raw.totalPay : raw.orderFee || raw.amountMoney || 0
  const product = {
    productName: raw.bookName || raw.bookNames || `${raw.amount || 1}本图书`,
    cover: firstImage(entriesOf(raw.bookImgs as Entries)[0] || raw.bookImg),
  }
  return {
    ...product,
    id: raw.id,
    status: raw.status,
    isStudy: false,
    statusKey,
    statusText: usedNames[statusKey]!,
    sellerName: raw.warehouseName || raw.warehouse || raw.bookstoreName || raw.warehouseInfoName || '书阁',
    sellerUserId: '',
    products: [product],
    deliveryText: raw.deliveryText || '二手图书',
    logisticsText: '',
    tip: '',
    productAmount: price,
    price,
    paidAmount: price,
    amountLabel: statusKey === 'pay' ? '应付' : '实付',
    raw,
  }
}

function normalizePersonalOrder(raw: ApiOrder): UsedRow {
  const items = studyItems(raw)
  const [first] = items
  const statusKey = studyOrderStatus(raw)
  const productAmount = raw.productAmount ?? raw.orderFee ?? 0
  const price = first?.totalAmount ?? productAmount
  const isExpired = isStudyOrderIn(raw, 'unpaid') && isTimedOutOrder(raw)
  const neverPaid = statusKey === 'closed' && !raw.payTime && !raw.payTradeNo
  const titles = entriesOf(raw.bookCategoryNames).join(',')
  const product = {
    productName:
      first?.productName || titles || raw.goodsName || raw.productName || raw.bookName || '闲置商品',
    cover: firstImage(
      first?.productImages || raw.bookImgs || raw.goodsImg || raw.productImg || raw.cover || raw.bookImg,
    ),
  }
  const products = items.map(({ productName, productImages, quantity }) => ({
    productName: productName || '订单商品',
    cover: firstImage(productImages),
    quantity: Number(quantity) || 1,
  }))
  const studyName = raw.bookstoreName || raw.studyName || raw.bookroomName || raw.storeName
  return {
    ...product,
    id: raw.id,
    status: raw.status,
    isStudy: true,
    statusKey,
    statusText: isRefundClosedOrder(raw) ? '已退款' : (studyNames[statusKey] ?? '处理中'),
    sellerName: studyName || raw.sellerName || first?.sellerName || '个人书房',
    sellerUserId: raw.sellerUserId || raw.seller_user_id || first?.sellerUserId || '',
    products: products.length ? products : [product],
    deliveryText: raw.deliveryText || studyDelivery(raw),
    logisticsText: raw.expressOrderId
      ? [raw.expressCompany, raw.expressOrderId].filter(Boolean).join('  ')
      : raw.logisticsText || raw.expressNo || '',
    tip: raw.statusTip || (isExpired ? '支付已超时，等待系统取消订单' : ''),
    productAmount: productAmount || price,
    price,
    paidAmount: raw.payAmount ?? raw.totalPay ?? price,
    amountLabel: statusKey === 'pay' ? '应付' : neverPaid ? '订单金额' : '实付',
    raw,
  }
}

export const normalizeApiOrder = (order: ApiOrder) =>
  isStudyOrder(order) ? normalizePersonalOrder(order) : normalizeUsedOrder(order)

export type RowAction =
  | '联系卖家'
  | '取消订单'
  | '立即支付'
  | '查看物流'
  | '复制单号'
  | '确认收货'
  | '查看自提信息'
  | '退款/售后'
  | '去评价'
  | '查看评价'
  | '查看售后进度'

export function actions({ isStudy, statusKey, logisticsText, raw }: UsedRow): RowAction[] {
  const byKey: Record<string, RowAction[]> = isStudy
    ? {
        pay: ['联系卖家', '取消订单', '立即支付'],
        ship: ['联系卖家', '取消订单'],
        receive: ['联系卖家', String(logisticsText).includes('京东') ? '查看物流' : '复制单号', '确认收货'],
        selftake: ['联系卖家', '查看自提信息'],
        done: ['联系卖家', '退款/售后', isReviewed(raw) ? '查看评价' : '去评价'],
        refund: ['查看售后进度'],
      }
    : { pay: ['立即支付'], done: ['去评价'] }
  return byKey[statusKey] ?? []
}
