import { dateMillis, type DateText } from '@/foundation/format/dates'
import { imageIds, type ImageValue } from '@/foundation/format/images'
import type { Amount } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { deliveryTypes } from '@/shell/cards/studyListing'

export type StudyOrderItem = Sparse<{
  id: string
  listingId: string
  productName: string
  productImages: ImageValue
  images: ImageValue
  conditionRemark: string
  quantity: Code
  totalAmount: Amount
  salePrice: Amount
  sellerName: string
  sellerUserId: string
}>

/** A purchase in a personal study, as the buyer's lists get it. Many fields come under one of several names. */
export type StudyOrder = Sparse<{
  id: string
  orderId: string
  /** See `studySource`. */
  orderSource: Code
  order_source: Code
  orderType: Code
  /** See `studyStatus`. */
  status: Code
  statusKey: string
  statusName: string
  statusText: string
  statusTip: string
  closeReasonCode: string
  payExpireTime: DateText
  payTime: DateText
  payTradeNo: string
  /** See `inAfterSale`. */
  afterSaleStatus: Code
  afterSaleState: string
  afterSaleFlow: string
  afterSaleWay: string
  evaluate_id: string
  evaluateId: string
  bookstoreId: string
  bookStoreId: string
  bookstore_id: string
  personalBookstoreId: string
  personal_bookstore_id: string
  bookstoreName: string
  sellerUserId: string
  items: (StudyOrderItem | null)[]
  /** See `deliveryTypes`: picked up at the study, else sent. */
  collectType: Code
  expressCompany: string
  expressOrderId: string
  productAmount: Amount
  payAmount: Amount
  totalPay: Amount
  orderFee: Amount
  amountMoney: Amount
  bookCategoryNames: string | string[]
  bookImgs: ImageValue
  bookImg: ImageValue
  goodsImg: ImageValue
  productImg: ImageValue
}>

export const studyStatus = {
  unpaid: 'P0',
  paid: 'P1',
  /** The platform's courier will collect it. */
  pickupBooked: 'P2',
  sent: 'P3',
  /** At the study, where the buyer picks it up. */
  toTake: 'P4',
  received: 'P5',
  reviewed: 'P6',
  closed: 'P7',
} as const

export type StudyStatus = keyof typeof studyStatus

export const isStudyOrderIn = ({ status }: Pick<StudyOrder, 'status'>, ...names: StudyStatus[]) =>
  names.some((name) => studyStatus[name] === status)

/** An order's `afterSaleStatus` while one of its after-sales is open. */
export const afterSaleOpen = 1

export const inAfterSale = ({ afterSaleStatus }: Pick<StudyOrder, 'afterSaleStatus'>) =>
  Number(afterSaleStatus) === afterSaleOpen

const keysByCode = new Map([
  ['P0', 'pay'],
  ['P1', 'ship'],
  ['P2', 'ship'],
  ['P3', 'receive'],
  ['P4', 'selftake'],
  ['P5', 'done'],
  ['P6', 'done'],
  ['P7', 'closed'],
])

/** The buyer's status key; nothing for a status that isn't in `studyStatus`. */
export const keyOfCode = (status: Code) => keysByCode.get(String(status))

/** The seller's, who also sees that a pick-up is booked. */
export const sellerKeyOfCode = (status: Code) => (status === 'P2' ? 'pickup' : keyOfCode(status))

/** The key of a status that came as a plain number. */
export const keyOfNumber = (status: Code) =>
  ['pay', 'ship', 'receive', 'selftake', 'done', 'closed'][Number(status) - 1]

/** The key that the lists agree on: a closed order stays closed, and an open after-sale comes before the rest. */
export const listedKey = (order: StudyOrder) =>
  !isStudyOrderIn(order, 'closed') && inAfterSale(order) ? 'refund' : keyOfCode(order.status)

/** Names by status key; the lists word "refund" differently. */
export const studyStatusNames: Record<string, string> = {
  pay: '待支付',
  ship: '待发货',
  receive: '待收货',
  selftake: '待自提',
  done: '已完成',
  closed: '已取消',
}

/** The badge of a status key, for `statusTone`. */
export const badgeOfKey = (key: string) => (key === 'pay' ? 2 : key === 'done' ? 4 : key === 'closed' ? 1 : 3)

/** Marks a study order among used orders. */
export const studySource = '2'

/** What `orderSource` says of the kind; nothing when it is not set. */
export function isStudySource({ orderSource, order_source }: StudyOrder) {
  const source = [orderSource, order_source].find(isSet)
  return source === undefined ? undefined : String(source) === studySource
}

export const isStudyType = (orderType: Code) => orderType === 'personalStudy' || orderType === 'study'

export const isRefundClosedOrder = (order: StudyOrder) =>
  isStudyOrderIn(order, 'closed') &&
  (order.closeReasonCode === 'FULL_REFUND' || order.closeReasonCode === 'GOODS_REFUNDED')

export function isTimedOutOrder(order: StudyOrder) {
  const { status, statusKey, statusName, statusText, payExpireTime } = order
  const saysSo = (text: Code) => /超时|过期|timeout|timed[ _-]?out|expire/i.test(String(text ?? ''))
  if ([status, statusKey, statusName, statusText].some(saysSo)) return true
  const isUnpaid = isStudyOrderIn(order, 'unpaid') || statusKey === 'pay'
  return isUnpaid && (dateMillis(payExpireTime) || Infinity) <= Date.now()
}

export const bookstoreIdOf = (order: StudyOrder) =>
  order.bookstoreId ||
  order.bookStoreId ||
  order.bookstore_id ||
  order.personalBookstoreId ||
  order.personal_bookstore_id ||
  ''

export const evaluateIdOf = (order: StudyOrder) => order.evaluate_id || order.evaluateId || ''

export const isReviewed = (order: StudyOrder) => !!evaluateIdOf(order) || isStudyOrderIn(order, 'reviewed')

export const studyItems = ({ items }: StudyOrder) =>
  Array.isArray(items) ? items.map((item) => item ?? {}) : []

export const isSelfPickup = ({ collectType }: Pick<StudyOrder, 'collectType'>) =>
  Number(collectType) === deliveryTypes.pickup

/** The delivery as queries name it. */
export const modeOf = (order: Pick<StudyOrder, 'collectType'>) => (isSelfPickup(order) ? 'self' : 'express')

export const studyDelivery = (order: StudyOrder) => (isSelfPickup(order) ? '到店自提' : '快递配送')

/** The first picture of a value, as an id or an address; empty when there is none. */
export function firstImage(value: ImageValue) {
  const [first = ''] = imageIds(value)
  return first === 'null' ? '' : first
}
