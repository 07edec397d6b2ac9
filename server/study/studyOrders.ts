// The order of a personal study: its record, and every step by which it changes its state.
import { mul } from '@/foundation/money'
import { paidBy, type PayMethod } from '@/foundation/pay/payMethods'
import {
  afterSaleOpen,
  inAfterSale,
  isSelfPickup,
  isStudyOrderIn,
  studyStatus,
} from '@/orders/shared/studyOrder'
import { deliveryTypes, isListingIn, listingStatus, type StudyListing } from '@/shell/cards/studyListing'
import { deliveryModes, freightBearers } from '@/study/orders/record/freightCodes'
import { less, sum } from '../framework/amounts'
import { newId, orderNumber } from '../framework/ids'
import type { Random } from '../framework/random'
import { records, type Db } from '../framework/records'
import { refuse, type Call } from '../framework/routes'
import { daysFromNow, timeOf, timeText } from '../framework/time'
import { toHome, waybill } from '../records/purchases'
import { refundToBalance } from '../wallet/ledger'
import { settleLater } from './personalBookstoreSettlement'
import { listingOf, studyById } from './studies'

declare module '../framework/records' {
  interface Db {
    studyOrders: StudyOrder[]
  }
}

/** One purchase from one personal study. */
export interface StudyOrder {
  id: string
  status: (typeof studyStatus)[keyof typeof studyStatus]
  bookstoreId: string
  bookstoreName: string
  sellerUserId: string
  buyerUserId: string
  buyerName?: string
  buyerRemark?: string
  evaluateId?: string
  items: {
    id: string
    listingId: string
    listingType: number
    productName: string
    productImages: string
    conditionRemark?: string
    productWeight?: number | null
    quantity: number
    unitPrice: number
    totalAmount: number
  }[]
  productAmount: number
  freightAmount: number
  payAmount: number
  serviceFee: number
  /** What the seller is paid once the order is settled. */
  sellerReceivable: number
  /** See `deliveryTypes`: the one that the buyer chose. */
  collectType: 1 | 2
  receiverName: string
  receiverMobile: string
  receiverAddress: string
  addressCodes?: string
  /** See `deliveryModes`. */
  deliveryMode?: 1 | 2
  expressCompany?: string
  expressOrderId?: string
  pickupCode?: string
  /** See `freightBearers`. */
  freightBearType?: 1 | 2
  freightBearAmount?: number
  estimatedFreightAmount?: number
  /** The buyer's freight and the seller's prepayment together. */
  freightAdvanceAmount?: number
  actualTransFee?: number
  transFeeDifference?: number
  /** See `freightStatus`. */
  freightAdjustStatus?: number
  freightAdjustTime?: string
  afterSaleDeadline?: string
  returnFreightDue?: number
  returnFreightAfterSaleId?: string
  afterSaleStatus?: typeof afterSaleOpen
  closeReason?: string
  closeReasonCode?: string
  payMethod?: PayMethod
  orderTime: string
  payExpireTime: string
  payTime?: string
  sendTime?: string
  autoReceiveTime?: string
  receiveTime?: string
  pickupVerifyTime?: string
  orderFinishTime?: string
}

const serviceRate = 0.003

type Wanted = { listing: StudyListing; quantity: number }[]

/** An unpaid order for listings of one study; it is not stored. */
export function newOrder(
  db: Db,
  wanted: Wanted,
  given: Partial<StudyOrder> & Pick<StudyOrder, 'buyerUserId'>,
  random?: Random,
): StudyOrder {
  const id = orderNumber(random)
  const study = studyById(db, wanted[0]!.listing.bookstoreId)!
  const items = wanted.map(({ listing, quantity }) => ({
    id: newId('DX', random),
    listingId: listing.id,
    listingType: listing.listingType,
    productName: listing.title,
    productImages: listing.productImages,
    conditionRemark: listing.conditionRemark,
    productWeight: listing.productWeight,
    quantity,
    unitPrice: listing.salePrice,
    totalAmount: sum([mul(listing.salePrice, quantity)]),
  }))
  const productAmount = sum(items.map(({ totalAmount }) => totalAmount))
  const serviceFee = sum([mul(productAmount, serviceRate)])
  const { freightAmount = 0, collectType = deliveryTypes.courier } = given
  return {
    id,
    status: studyStatus.unpaid,
    bookstoreId: study.id,
    bookstoreName: study.bookstoreName,
    sellerUserId: study.ownerUserId,
    buyerName: db.users.find(({ userId }) => userId === given.buyerUserId)?.userName,
    items,
    productAmount,
    freightAmount,
    payAmount: sum([productAmount, freightAmount]),
    serviceFee,
    sellerReceivable: less(productAmount, serviceFee),
    collectType,
    ...(collectType === deliveryTypes.courier && {
      freightBearType: freightAmount ? freightBearers.buyer : freightBearers.seller,
    }),
    receiverName: '',
    receiverMobile: '',
    receiverAddress: '',
    orderTime: timeText(),
    payExpireTime: daysFromNow(1 / 48),
    ...given,
  }
}

const orderOf =
  (party: 'buyerUserId' | 'sellerUserId') =>
  ({ db, user, fields }: Call, orderId = fields.orderId) =>
    db.studyOrders.find((order) => order.id === orderId && order[party] === user.userId) ??
    refuse('订单不存在')

/** The caller's own order, by default that of the request's `orderId`. */
export const boughtOrder = orderOf('buyerUserId')
export const soldOrder = orderOf('sellerUserId')

/** Adds a notice about the order to one party's message centre; `text` follows the name of the goods. */
export function tell(db: Db, order: StudyOrder, to: 'buyer' | 'seller', title: string, text: string) {
  const { id, status, items } = order
  const about = { category: 'order', businessId: id, orderId: id, status, seller: to === 'seller' }
  const others = items.length > 1 ? `等${sum(items.map(({ quantity }) => quantity))}件` : ''
  const content = `「${items[0]?.productName}」${others}${text}`
  const notice = { id: newId('TZ'), ...about, title, content, time: timeText() }
  db.studyNotices.unshift({ userId: order[`${to}UserId`], read: false, notice })
}

function moveStock(db: Db, { items }: StudyOrder, sign: 1 | -1) {
  for (const { listingId, quantity } of items) {
    const listing = listingOf(db, listingId)
    if (!listing) continue
    listing.stock = Math.max(0, listing.stock + sign * quantity)
    if (isListingIn(listing, 'selling', 'sold'))
      listing.listingStatus = listing.stock ? listingStatus.selling : listingStatus.sold
  }
}

/** Takes back the notice that an order awaits its payment, once it doesn't. */
function dropPaymentNotice(db: Db, { id }: StudyOrder) {
  db.studyNotices = db.studyNotices.filter(
    ({ notice }) => notice.orderId !== id || notice.status !== studyStatus.unpaid,
  )
}

/** Stores a new order, which holds its goods until it is paid or lapses. */
export function placeOrder({ db, server }: Call, order: StudyOrder) {
  db.studyOrders.unshift(order)
  moveStock(db, order, -1)
  tell(db, order, 'buyer', '订单待付款', '还没有付款，超时后订单将自动取消。')
  server.timers.after((timeOf(order.payExpireTime) - Date.now()) / 1000, () => {
    if (isStudyOrderIn(order, 'unpaid')) cancelOrder(db, order, 'PAY_TIMEOUT', '支付超时，订单已取消')
  })
}

export function markPaid(db: Db, order: StudyOrder, payMethod: PayMethod) {
  Object.assign(order, { payMethod, payTime: timeText() })
  dropPaymentNotice(db, order)
  if (isSelfPickup(order)) {
    Object.assign(order, { status: studyStatus.toTake, pickupCode: order.id.slice(-4) })
    tell(db, order, 'buyer', '订单待自提', '已经备好，请凭取货码到书房取货。')
    tell(db, order, 'seller', '买家已付款', '已售出，请等待买家到店取货。')
  } else {
    order.status = studyStatus.paid
    tell(db, order, 'seller', '买家已付款', '已售出，请尽快安排发货。')
  }
}

export const aboutOrder = ({ id }: StudyOrder) => ({ kind: 'usedBook', orderId: id }) as const

export function closeOrder(db: Db, order: StudyOrder, closeReasonCode: string, closeReason: string) {
  Object.assign(order, {
    status: studyStatus.closed,
    closeReasonCode,
    closeReason,
    orderFinishTime: timeText(),
  })
  dropPaymentNotice(db, order)
  for (const party of ['buyer', 'seller'] as const) tell(db, order, party, '订单已关闭', '的订单已关闭。')
}

/** Closes an order whose goods haven't left the study, and puts them on sale again. */
export function cancelOrder(db: Db, order: StudyOrder, reasonCode: string, reason: string) {
  moveStock(db, order, 1)
  refundToBalance(db, order.sellerUserId, less(freightPaid(order), order.freightAmount), aboutOrder(order))
  order.sellerReceivable = 0
  closeOrder(db, order, reasonCode, reason)
}

export const freightPaid = (order: StudyOrder) => order.freightAdvanceAmount ?? order.freightAmount

/** Stands for the days after which a parcel counts as received. */
const autoReceiveSeconds = 30 * 60

export function markSent(call: Call, order: StudyOrder) {
  const autoReceiveTime = timeText(Date.now() + autoReceiveSeconds * 1000)
  Object.assign(order, { status: studyStatus.sent, sendTime: timeText(), autoReceiveTime })
  tell(call.db, order, 'buyer', '卖家已发货', '已经寄出，请留意物流信息。')
  call.server.timers.after(autoReceiveSeconds, () => {
    if (isStudyOrderIn(order, 'sent') && !inAfterSale(order)) completeOrder(call, order)
  })
}

export function completeOrder(call: Call, order: StudyOrder) {
  const now = timeText()
  order[isSelfPickup(order) ? 'pickupVerifyTime' : 'receiveTime'] = now
  Object.assign(order, {
    status: studyStatus.received,
    orderFinishTime: now,
    afterSaleDeadline: daysFromNow(7),
  })
  const study = studyById(call.db, order.bookstoreId)
  if (study) study.completedOrderCount++
  tell(call.db, order, 'buyer', '交易已完成', '已完成交易，欢迎评价。')
  tell(call.db, order, 'seller', '交易已完成', '已完成交付，收入将在售后期结束后结算。')
  settleLater(call, order)
}

/**
 * 林间 has bought in other readers' studies, and sold to those named as `buyerUserId`. `age` is in days, `lines` the
 * number of listings.
 */
const seeds: (Partial<StudyOrder> & Pick<StudyOrder, 'status'> & { age: number; lines?: number })[] = [
  { status: studyStatus.unpaid, age: 0.001 },
  { status: studyStatus.paid, lines: 2, age: 0.7 },
  { status: studyStatus.sent, age: 2.1 },
  { status: studyStatus.toTake, collectType: deliveryTypes.pickup, pickupCode: '4827', age: 1.2 },
  { status: studyStatus.received, age: 5 },
  { status: studyStatus.received, afterSaleStatus: afterSaleOpen, age: 6 },
  { status: studyStatus.reviewed, evaluateId: 'SP1', age: 26 },
  { status: studyStatus.closed, closeReasonCode: 'FULL_REFUND', age: 33 },
  {
    status: studyStatus.closed,
    closeReasonCode: 'NO_LONGER_NEEDED',
    closeReason: '不想要了',
    payTime: undefined,
    age: 40,
  },
  { status: studyStatus.paid, buyerUserId: 'U1009', age: 0.1 },
  {
    status: studyStatus.toTake,
    buyerUserId: 'U1011',
    collectType: deliveryTypes.pickup,
    pickupCode: '6153',
    age: 2,
  },
  { status: studyStatus.sent, buyerUserId: 'U1007', age: 2 },
  { status: studyStatus.received, buyerUserId: 'U1009', age: 4 },
  { status: studyStatus.received, buyerUserId: 'U1011', afterSaleStatus: afterSaleOpen, age: 5 },
  { status: studyStatus.received, buyerUserId: 'U1007', age: 18 },
  { status: studyStatus.unpaid, collectType: deliveryTypes.pickup, age: 0.002 },
  { status: studyStatus.pickupBooked, age: 0.9 },
  { status: studyStatus.unpaid, buyerUserId: 'U1002', age: 0.003 },
  { status: studyStatus.paid, buyerUserId: 'U1002', freightAmount: 0, lines: 3, age: 0.3 },
  { status: studyStatus.pickupBooked, buyerUserId: 'U1004', age: 0.8 },
  { status: studyStatus.sent, buyerUserId: 'U1005', actualTransFee: 10, transFeeDifference: 4, age: 1.5 },
  {
    status: studyStatus.sent,
    buyerUserId: 'U1006',
    deliveryMode: deliveryModes.ownCourier,
    expressCompany: '中通快递',
    expressOrderId: '78215503416920',
    age: 3,
  },
  {
    status: studyStatus.reviewed,
    buyerUserId: 'U1004',
    collectType: deliveryTypes.pickup,
    pickupCode: '3390',
    age: 21,
  },
  {
    status: studyStatus.closed,
    buyerUserId: 'U1005',
    closeReasonCode: 'INFO_ERROR',
    closeReason: '信息填写错误',
    payTime: undefined,
    age: 24,
  },
  { status: studyStatus.closed, buyerUserId: 'U1006', closeReasonCode: 'FULL_REFUND', age: 29 },
]

/** What an order has been through to reach its state, `age` days after it was made. */
function history(order: StudyOrder, age: number): Partial<StudyOrder> {
  const after = (days: number) => daysFromNow(Math.min(days, age) - age)
  const isFinished = isStudyOrderIn(order, 'received', 'reviewed')
  const isClosed = isStudyOrderIn(order, 'closed')
  const isSent = !isSelfPickup(order) && (isStudyOrderIn(order, 'sent') || isFinished)
  return {
    orderTime: after(0),
    payExpireTime: daysFromNow(1 / 48 - age),
    ...(!isStudyOrderIn(order, 'unpaid') && { payMethod: paidBy.balance, payTime: after(0) }),
    ...((isSent || isStudyOrderIn(order, 'pickupBooked')) && {
      deliveryMode: deliveryModes.platformCourier,
      ...waybill(order.id),
    }),
    ...(isSent && { sendTime: after(0.6), autoReceiveTime: daysFromNow(10 - age) }),
    ...(isFinished && {
      [isSelfPickup(order) ? 'pickupVerifyTime' : 'receiveTime']: after(3),
      afterSaleDeadline: daysFromNow(10 - age),
    }),
    ...((isFinished || isClosed) && { orderFinishTime: after(3) }),
    ...(isClosed && { sellerReceivable: 0 }),
  }
}

/** Where a seeded parcel goes: other buyers than the first reader have a home and a real name of their own. */
export function receiverOf(db: Db, buyerUserId: string) {
  const { address, addressPerson, addressPhone } = toHome(db)
  const { mobile = addressPhone } = db.users.find(({ userId }) => userId === buyerUserId) ?? {}
  const isReader = mobile === addressPhone
  const number = Number(mobile.slice(-2))
  return {
    receiverName: isReader ? addressPerson : `${'赵钱孙李周吴郑王'[number % 8]}女士`,
    receiverMobile: mobile,
    receiverAddress: isReader ? address : `山东省济南市历下区文化西路${number}号`,
  }
}

records('studyOrders', (db, random) =>
  seeds.map(({ age, lines = 1, ...given }, place): StudyOrder => {
    const own = db.studyListings.filter(({ sellerUserId }) => sellerUserId === 'U1001')
    const offered = given.buyerUserId ? own.slice(place % 6) : db.studyListings.slice(place)
    const wanted = offered
      .filter(({ bookstoreId }) => bookstoreId === offered[0]!.bookstoreId)
      .slice(0, lines)
      .map((listing) => ({ listing, quantity: 1 }))
    const { buyerUserId = 'U1001' } = given
    const delivery = {
      buyerUserId,
      freightAmount: isSelfPickup(given) ? 0 : 6,
      ...receiverOf(db, buyerUserId),
      addressCodes: '37,3701,370102',
    }
    const order = newOrder(db, wanted, { ...delivery, ...given }, random)
    return { ...order, ...history(order, age), ...given }
  }),
)
