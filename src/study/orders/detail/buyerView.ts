// What the buyer is shown of an order, and what can be done with it.
import { dateMillis } from '@/foundation/format/dates'
import { twoDigits } from '@/foundation/format/text'
import { numadd, orZero } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'
import { currentAfterSale, isCancelRefund, latestAfterSale } from '@/orders/shared/latestAfterSale'
import { isSelfPickup, isStudyOrderIn } from '@/orders/shared/studyOrder'
import { isPlatformOrderLogistics } from '../../common/logistics'
import {
  afterSaleState,
  isReturnBy,
  remainingTime,
  type AfterSaleState,
  type StudyAfterSale,
} from '../afterSaleRules'
import {
  autoReceiveIn,
  buyerBearsFreight,
  buyerTexts,
  isAfterSaleOpen,
  mapBuyerStatus,
  money,
  type StateTexts,
  type StudyOrder,
} from '../record/studyOrder'
import type { LoadedOrder } from './useOrderDetail'

export const buyerKey = ({ order, afterSales }: LoadedOrder) =>
  !isStudyOrderIn(order, 'closed') && latestAfterSale(afterSales, true)
    ? 'refund'
    : mapBuyerStatus(order.status, order)

const afterSaleTexts: Record<AfterSaleState, [title: string, summary: string, hint: string]> = {
  pending: ['退款/售后处理中', '等待卖家处理', '退款申请已提交，等待卖家处理'],
  freightPending: ['等待卖家支付运费', '等待卖家支付运费', '卖家同意退货，等待支付取件运费'],
  returning: ['等待寄回商品', '等待退回商品', ''],
  pickup: ['等待快递取件', '等待快递取件', '预约成功，等待快递员上门取件'],
  transit: ['等待卖家确认收货', '退货运输中', '退货商品已寄出，等待卖家确认收货'],
  received: ['等待卖家确认收货', '等待卖家确认', '退货已签收，等待卖家确认退款'],
  processing: ['退款处理中', '退款处理中', '平台正在处理退款'],
  failed: ['退款异常', '退款异常', '退款暂未成功，请联系客服'],
  success: ['退款成功', '退款成功', '退款已退回原支付账户'],
  rejected: ['卖家拒绝退款', '卖家拒绝', '卖家拒绝本次申请，可查看售后详情'],
  closed: ['售后已关闭', '售后已关闭', '本次售后申请已关闭'],
}

export const afterSaleSummary = (afterSale: StudyAfterSale) => afterSaleTexts[afterSaleState(afterSale)][1]

function afterSaleHeading(afterSale: StudyAfterSale, now: number) {
  const { sellerReceiveDeadline, buyerReturnDeadline } = afterSale
  const state = afterSaleState(afterSale)
  const [title, , hint] = afterSaleTexts[state]
  if (state === 'transit' && isReturnBy(afterSale, 'ownExpress') && sellerReceiveDeadline)
    return { title, hint: `退货已寄出，${remainingTime(sellerReceiveDeadline, now)}后自动确认收货并退款` }
  if (state !== 'returning') return { title, hint }
  const within = `请在 ${remainingTime(buyerReturnDeadline, now)} 内`
  return isReturnBy(afterSale, 'dropoff')
    ? { title: '等待自行送回', hint: `${within}送回商品` }
    : { title, hint: `${within}寄回商品` }
}

/** Whole seconds to the payment's deadline; nothing when the order has none that can be read. */
export function paySeconds({ payExpireTime }: StudyOrder, now: number) {
  const end = dateMillis(payExpireTime)
  return end ? Math.max(0, Math.floor((end - now) / 1000)) : undefined
}

function timedHint(key: string, order: StudyOrder, now: number) {
  const seconds = key === 'pay' ? paySeconds(order, now) : undefined
  if (seconds !== undefined) {
    const clock = [Math.floor(seconds / 60), seconds % 60].map(twoDigits)
    return `剩余 ${clock.join(':')}，超时订单将自动取消`
  }
  if (key !== 'receive' || isSelfPickup(order)) return
  if (isPlatformOrderLogistics(order)) return '商品已发出，请耐心等待'
  const left = autoReceiveIn(order, now)
  return left && `商品已发出，若未确认收货，${left}后自动确认收货`
}

export function buyerState(key: string, detail: LoadedOrder, now: number): StateTexts {
  const texts = buyerTexts(key)
  if (key === 'refund')
    return { ...texts, ...afterSaleHeading(currentAfterSale(detail.afterSales) ?? {}, now) }
  return { ...texts, hint: timedHint(key, detail.order, now) || texts.hint }
}

const refundStates: Record<number, [text: string, tone: string]> = {
  1: ['退款处理中', 'text-price'],
  2: ['退款成功', 'text-success'],
  3: ['退款失败', 'text-danger'],
}

/** The refund of a closed order. */
export function refundOf({ afterSales }: LoadedOrder) {
  const record =
    latestAfterSale(afterSales.filter(isCancelRefund)) ??
    latestAfterSale(afterSales.filter(({ refundStatus }) => Number(refundStatus) > 0))
  if (!record) return
  const parts = numadd(orZero(record.goodsRefundAmount), orZero(record.freightRefundAmount))
  const [text, tone] = refundStates[Number(record.refundStatus)] ?? ['等待退款', '']
  return {
    amount: money([record.actualRefundAmount, record.applyRefundAmount, parts].find(isSet)),
    text,
    tone,
  }
}

export function freightText(order: StudyOrder) {
  if (Number(order.freightAmount) > 0) return `¥${money(order.freightAmount)}`
  return buyerBearsFreight(order) ? '到付' : '包邮'
}

const buttons = {
  pay: ['联系卖家', '取消订单', '立即支付'],
  ship: ['联系卖家', '取消订单'],
  receive: ['联系卖家', '退款/售后', '确认收货'],
  selftake: ['取消订单', '联系卖家'],
  done: ['联系卖家', '退款/售后', '去评价'],
  reviewed: ['联系卖家', '退款/售后', '查看评价'],
  refunded: ['联系卖家', '查看售后进度'],
  refund: ['查看售后进度'],
} as const

export type BuyerButton = (typeof buttons)[keyof typeof buttons][number]

export function buyerButtons(key: string, order: StudyOrder, isReviewed: boolean, now: number) {
  const row = key === 'done' && isReviewed ? 'reviewed' : key
  const names: readonly BuyerButton[] = buttons[row as keyof typeof buttons] ?? []
  const main = key === 'ship' ? '联系卖家' : names.at(-1)
  return names
    .filter((name) => name !== '退款/售后' || isAfterSaleOpen(order, now))
    .map((name) => ({ name, primary: name === main }))
}
