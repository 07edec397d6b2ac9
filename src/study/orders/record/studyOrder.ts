// The whole order as its two parties read it. What the buyer's order lists need too is in orders/shared.
import { dateMillis, type Moment } from '@/foundation/format/dates'
import { imageAddress } from '@/foundation/format/images'
import { fixed, mul, numadd, numsub, orZero, type Amount } from '@/foundation/money'
import { isSet, type Sparse } from '@/foundation/records/sparse'
import { getData, success } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import * as listed from '@/orders/shared/studyOrder'
import { firstImage, isRefundClosedOrder, isStudyOrderIn, isTimedOutOrder } from '@/orders/shared/studyOrder'
import { formatDate } from '../../common/dateTexts'
import type { PersonalBookstore } from '../../shared/personalBookstore'
import { remainingTime } from '../afterSaleRules'
import { isFreightOpen } from './freightCodes'

export * from './freightCodes'

export type OrderLine = listed.StudyOrderItem &
  Sparse<{
    unitPrice: Amount
    originalPrice: Amount
    /** Of one piece, in kilograms. */
    productWeight: Amount
    /** See `listingTypes`; a single book also when missing. */
    listingType: Code
    bookCategoryId: string
    categoryId: string
  }>

/** One purchase from one personal study. */
export type StudyOrder = Omit<listed.StudyOrder, 'items'> &
  Sparse<{
    buyerUserId: string
    buyerName: string
    items: (OrderLine | null)[]

    /** What the buyer paid for freight with the order. */
    freightAmount: Amount
    serviceFee: Amount
    sellerReceivable: Amount

    /** See `deliveryModes`; 3 also says that it was not the platform's courier. */
    deliveryMode: Code
    receiverName: string
    receiverMobile: string
    receiverAddress: string
    /** Region codes joined by commas, the province first. */
    addressCodes: string
    pickupCode: Code

    /** See `freightBearers`. */
    freightBearType: Code
    freightBearAmount: Amount
    expressPushFreight: Amount
    actualTransFee: Amount
    /** Actual freight less what was paid; the seller owes what is above 0. */
    transFeeDifference: Amount
    /** The buyer's freight and the seller's prepayment together. */
    freightAdvanceAmount: Amount
    estimatedFreightAmount: Amount
    /** See `freightStatus`; open also when missing. */
    freightAdjustStatus: Code
    freightAdjustTime: Moment
    freightRefundAmount: Amount

    afterSaleDeadline: Moment
    returnFreightDue: Amount
    returnFreightAfterSaleId: string
    closeReason: string
    /** What the buyer wrote at the checkout. */
    buyerRemark: string

    orderTime: Moment
    sendTime: Moment
    receiveTime: Moment
    pickupVerifyTime: Moment
    /** Also when it was closed. */
    orderFinishTime: Moment
    autoReceiveTime: Moment
    auto_receive_time: Moment
  }>

export interface OrderDetail {
  order: StudyOrder & { id: string }
  bookstore: PersonalBookstore
  evaluate_id?: string | null
  evaluateId?: string | null
}

export const orderPath = '/client/personalBookstore/order'

/** The order with its study; nothing when it can't be read. */
export async function readOrderDetail(orderId: string): Promise<OrderDetail | undefined> {
  const reply = await getData<Sparse<OrderDetail>>(`${orderPath}/detail`, { orderId }, 'wutip')
  if (!success(reply) || !reply.data?.order?.id) return
  return { ...reply.data, order: reply.data.order, bookstore: reply.data.bookstore ?? {} }
}

/** Two decimals; a missing amount counts as 0. */
export const money = (amount: Amount) => fixed(orZero(amount))

/** To the minute; a text that is no date is shown as it came. */
export const timeText = (time: Moment) => formatDate(time, String(time ?? ''))

export const linesOf = (order: StudyOrder): OrderLine[] => listed.studyItems(order)

export const quantityOf = ({ quantity }: OrderLine) => Math.max(1, Number(quantity) || 1)

export function productRow(line: OrderLine, place = 0) {
  const quantity = quantityOf(line)
  const total = isSet(line.totalAmount) ? orZero(line.totalAmount) : mul(orZero(line.unitPrice), quantity)
  return {
    id: String(line.id || line.listingId || place),
    name: line.productName || '订单商品',
    cover: imageAddress(firstImage(line.productImages)),
    condition: line.conditionRemark ?? '',
    quantity,
    total: money(total),
    unitPrice: money(isSet(line.unitPrice) ? line.unitPrice : total / quantity),
  }
}

export type ProductRow = ReturnType<typeof productRow>

/** An order without lines is shown as one product. */
export function productRows(order: StudyOrder) {
  const lines = linesOf(order)
  return (lines.length ? lines : [{ totalAmount: order.productAmount }]).map(productRow)
}

/** The first line where none has that id. */
export function lineOf(order: StudyOrder, id?: string | null): OrderLine {
  const lines = linesOf(order)
  return lines.find((line) => id && String(line.id) === String(id)) ?? lines[0] ?? {}
}

/** The line that stands for the order in a chat or an after-sale. */
export function productOf(order: StudyOrder, line: OrderLine) {
  const { name, cover } = productRow(line)
  return { name, cover, price: money(isSet(line.totalAmount) ? line.totalAmount : order.productAmount) }
}

export const payAmountOf = ({ payAmount, productAmount, freightAmount }: StudyOrder) =>
  isSet(payAmount) ? money(payAmount) : numadd(orZero(productAmount), orZero(freightAmount))

/** The time left until the receipt is confirmed by itself; empty when there is none. */
export function autoReceiveIn(order: StudyOrder, now: number) {
  const minute = timeText(order.autoReceiveTime || order.auto_receive_time)
  return dateMillis(minute) > now ? remainingTime(minute, now) : ''
}

export const sellerFreightPayAmount = (order?: StudyOrder | null) =>
  Math.max(
    0,
    isSet(order?.transFeeDifference)
      ? orZero(order.transFeeDifference)
      : Number(numsub(orZero(order?.actualTransFee), orZero(order?.freightAmount))),
  )

/** The seller has booked the courier, or sent it. */
export const isSent = (order: StudyOrder) =>
  isStudyOrderIn(order, 'pickupBooked', 'sent', 'received', 'reviewed')

/** The courier charged more than was paid, and the seller hasn't made it up. */
export const hasSellerFreightDue = (order: StudyOrder) =>
  (isSent(order) || isStudyOrderIn(order, 'closed')) &&
  isSet(order.actualTransFee) &&
  !order.freightAdjustTime &&
  isFreightOpen(order) &&
  sellerFreightPayAmount(order) > 0

export function mapBuyerStatus(status: Code, order: StudyOrder = { status }) {
  if (isRefundClosedOrder(order)) return 'refunded'
  return isTimedOutOrder(order) ? 'closed' : (listed.keyOfCode(status) ?? 'ship')
}

export interface StateTexts {
  title: string
  /** The badge. */
  ribbon: string
  hint: string
}

const texts = (title: string, ribbon: string, hint: string): StateTexts => ({ title, ribbon, hint })
const refunded = texts('退款成功', '已退款', '整单商品已退款，退款详情请查看售后记录')
const closed = texts('订单已取消', '已取消', '订单已取消')

const buyerStates: Record<string, StateTexts> = {
  pay: texts('等待支付', '待支付', '等待支付'),
  ship: texts('等待卖家发货', '待发货', '卖家正在准备你的商品'),
  receive: texts('卖家已发货', '待收货', '商品已发出，请留意物流'),
  selftake: texts('等待到店自提', '待自提', '请与卖家约好自提时间'),
  done: texts('交易已完成', '已完成', '感谢你支持闲置物品流转'),
  refund: texts('退款/售后处理中', '售后处理中', '售后进度已更新'),
  refunded,
  closed,
}

export const buyerTexts = (key: string) => buyerStates[key] ?? texts('订单详情', '订单详情', '')

const sellerStates: Record<string, StateTexts> = {
  P0: texts('待支付', '待支付', '等待买家支付'),
  P1: texts('待发货', '待发货', '买家已付款，请尽快安排发货'),
  P2: texts('快递中', '快递中', '已提交上门取件，请等待快递员揽收'),
  P3: texts('快递中', '快递中', '商品已发出，等待买家确认收货'),
  P4: texts('待自提', '待自提', '商品已备好，等待买家到店取货'),
  P5: texts('交易已完成', '已完成', '商品已完成交付'),
  P6: texts('交易已完成', '已完成', '订单已完成'),
}

export function mapSellerStatus(status: Code, afterSaleStatus?: Code, order: StudyOrder = { status }) {
  if (isRefundClosedOrder(order)) return { key: 'refunded', ...refunded }
  if (isStudyOrderIn({ status }, 'closed') || isTimedOutOrder(order)) return { key: 'closed', ...closed }
  if (listed.inAfterSale({ afterSaleStatus }))
    return { key: 'refund', ...texts('售后处理中', '售后处理中', '该订单存在售后申请') }
  if (hasSellerFreightDue(order))
    return { key: 'freight', ...texts('待支付运费', '待支付运费', '实际运费已确认，请补付运费差额') }
  const state = sellerStates[String(status)] ?? texts('订单详情', String(status || '未知'), '')
  return { key: listed.sellerKeyOfCode(status) ?? 'ship', ...state }
}

/** Whether the buyer may still ask for a refund or a return. */
export function isAfterSaleOpen(order: StudyOrder, now = Date.now()) {
  const isInTime = !order.afterSaleDeadline || dateMillis(order.afterSaleDeadline) > now
  return isInTime && isStudyOrderIn(order, 'sent', 'received', 'reviewed')
}
