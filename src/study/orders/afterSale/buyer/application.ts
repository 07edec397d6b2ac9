// The rules of the buyer's application: which record the page shows, and how much can still be asked for.
import { fixed, mul, numadd, numsub, orZero, type Amount } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'
import { latestAfterSale } from '@/orders/shared/latestAfterSale'
import { isStudyOrderIn } from '@/orders/shared/studyOrder'
import { isReturn, isSaleIn, payers, reasonFreightPayer, type StudyAfterSale } from '../../afterSaleRules'
import {
  buyerBearsFreight,
  isFreightRefunded,
  productOf,
  quantityOf,
  type OrderLine,
  type StudyOrder,
} from '../../record/studyOrder'
import { isMoneyText } from '../afterSaleCase'

/** An open after-sale comes first. A finished refund doesn't hold the form back, unless progress was asked for. */
export function recordToShow(rows: StudyAfterSale[], wantsProgress: boolean) {
  const newest = latestAfterSale(rows)
  const isShown = wantsProgress || isSaleIn(newest, 'rejected', 'closed')
  return latestAfterSale(rows, true) ?? (isShown ? newest : undefined)
}

const total = (amounts: Amount[]) => numadd(0, 0, ...amounts.map(orZero))
const refunds = (rows: StudyAfterSale[]) => rows.filter((sale) => isSaleIn(sale, 'success'))
const refundsOf = (line: OrderLine, rows: StudyAfterSale[]) =>
  refunds(rows).filter(({ orderItemId }) => String(orderItemId) === String(line.id))

/** The pieces that haven't been refunded; at least one, since a part of the price may be left. */
export function refundQuantity(line: OrderLine, rows: StudyAfterSale[]) {
  const refunded = total(refundsOf(line, rows).map((row) => row.refundQuantity))
  return Math.max(1, quantityOf(line) - Number(refunded))
}

export function maximumRefund(order: StudyOrder, line: OrderLine, rows: StudyAfterSale[]) {
  const { price } = productOf(order, line)
  const lineLeft = numsub(price, total(refundsOf(line, rows).map((row) => row.goodsRefundAmount)))
  const freightCameBack = buyerBearsFreight(order) && isFreightRefunded(order)
  const orderLeft = numsub(
    orZero(order.payAmount) || orZero(order.productAmount),
    total(refunds(rows).flatMap((row) => [row.actualRefundAmount, row.freightRefundDeductionAmount])),
    freightCameBack ? orZero(order.freightRefundAmount) : 0,
  )
  const pieces = refundQuantity(line, rows)
  const piecesPrice = isSet(line.unitPrice)
    ? mul(orZero(line.unitPrice), pieces)
    : mul(price, pieces) / quantityOf(line)
  return fixed(Math.max(0, Math.min(Number(lineLeft), piecesPrice, Number(orderLeft))))
}

export const validAmount = (text: string, maximum: string) =>
  isMoneyText(text) && Number(text) > 0 && Number(text) <= Number(maximum)

export function applicationFreightTip(reason: string) {
  if (!reason) return ''
  if (reasonFreightPayer(reason) === payers.seller) return '退货运费由卖家承担，你无需支付。'
  return reason.trim() === '其它原因'
    ? '退货运费默认由你承担。如有争议可联系平台判定。'
    : '退货运费由你承担。'
}

export function orderStateText(order: StudyOrder) {
  if (isStudyOrderIn(order, 'sent')) return '快递配送 · 待收货'
  return isStudyOrderIn(order, 'received', 'reviewed') ? '订单已完成' : '订单商品'
}

export const hasReceived = (order: StudyOrder, sale: StudyAfterSale = {}) =>
  isSet(sale.receivedGoods)
    ? Number(sale.receivedGoods) === 1
    : isReturn(sale) || !isStudyOrderIn(order, 'sent')
