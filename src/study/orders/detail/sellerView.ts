// What the seller is shown of an order.
import { dateMillis, type Moment } from '@/foundation/format/dates'
import { numsub, orZero, type Amount } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'
import { isSelfPickup } from '@/orders/shared/studyOrder'
import { isPlatformOrderLogistics } from '../../common/logistics'
import {
  afterSaleState,
  isReturnBy,
  owesDifference,
  remainingTime,
  type StudyAfterSale,
} from '../afterSaleRules'
import {
  autoReceiveIn,
  linesOf,
  mapSellerStatus,
  money,
  timeText,
  type StudyOrder,
} from '../record/studyOrder'

export function sellerState(order: StudyOrder, now: number) {
  const state = mapSellerStatus(order.status, order.afterSaleStatus, order)
  if (state.key !== 'receive' || isSelfPickup(order)) return state
  if (isPlatformOrderLogistics(order)) return { ...state, hint: '商品已发出，等待买家收货' }
  const left = autoReceiveIn(order, now)
  return left ? { ...state, hint: `等待买家确认收货，${left}后自动确认收货` } : state
}

const surplus = (amount: Amount, less: Amount) => Math.max(0, Number(numsub(orZero(amount), orZero(less))))

export function sellerAmounts(order: StudyOrder) {
  const productAmount = [order.productAmount, linesOf(order)[0]?.totalAmount].find(isSet)
  const freightPaid = [order.freightAdvanceAmount, order.freightAmount].find(isSet)
  return {
    productAmount: money(productAmount),
    serviceFee: money(order.serviceFee),
    sellerReceivable: money([order.sellerReceivable, surplus(productAmount, order.serviceFee)].find(isSet)),
    freightAmount: money(order.freightAmount),
    freightAdvanceAmount: money(freightPaid),
    prepaid: surplus(freightPaid, order.freightAmount),
  }
}

const bearers = ['买家承担', '卖家承担', '平台承担']

/** The lines of the freight's breakdown; what isn't known yet is left out. */
export function freightBreakdown(order: StudyOrder) {
  const bearer = bearers[Number(order.freightBearType) - 1] ?? '待确认'
  const lines: [string, Amount, string?][] = [
    ['买家支付运费', order.freightAmount || 0],
    ['物流推送运费', order.expressPushFreight],
    ['实际运费', order.actualTransFee],
    ['运费差额', order.transFeeDifference],
    ['运费承担', order.freightBearAmount, `${bearer} `],
  ]
  return lines
    .filter(([, amount]) => isSet(amount))
    .map(([label, amount, before = '']) => ({ label, text: `${before}¥${money(amount)}` }))
}

/** The last thing that happened to the order. */
export function lastEvent(order: StudyOrder) {
  const events: [string, Moment][] = [
    ['完成时间', order.orderFinishTime],
    ['核销时间', order.pickupVerifyTime],
    ['收货时间', order.receiveTime],
    ['发货时间', order.sendTime],
    ['支付时间', order.payTime],
  ]
  const [label, time] = events.find(([, time]) => time) ?? ['下单时间', order.orderTime]
  return { label, time: timeText(time) }
}

/** A text, or a countdown between two texts. */
type Reminder = [text: string, countdown?: string, closing?: string]

const plainReminders: Record<string, string> = {
  freightPending: '已同意退货，请查看详情处理运费',
  pickup: '买家已预约退货，等待快递员揽收',
  transit: '买家已寄回商品，请留意物流信息',
  processing: '退款处理中，请等待退款结果',
  failed: '退款异常，请查看详情处理',
}

export function sellerAfterSaleReminder(afterSale: StudyAfterSale | undefined, now: number): Reminder {
  if (!afterSale) return ['订单有售后申请，请查看详情处理']
  const { sellerHandleDeadline, buyerReturnDeadline, sellerReceiveDeadline } = afterSale
  const state = afterSaleState(afterSale)
  const way = isReturnBy(afterSale, 'dropoff') ? '送回' : '寄回'

  function until(deadline: Moment, [first, closing]: string[], untimed: string, passed: string): Reminder {
    const end = dateMillis(deadline)
    if (end <= now) return [end ? passed : untimed]
    return [first!, remainingTime(deadline, now), closing]
  }

  switch (state) {
    case 'pending':
      return until(
        sellerHandleDeadline,
        ['买家申请售后，请在', '内处理'],
        '买家申请售后，请及时处理',
        '售后处理时限已到，请查看最新进度',
      )
    case 'returning':
      return until(
        buyerReturnDeadline,
        ['已同意退货，买家需在', `内${way}`],
        `已同意退货，等待买家${way}`,
        '买家退货时限已到，请查看最新进度',
      )
    case 'received':
      return until(
        sellerReceiveDeadline,
        ['退货已签收，请在', '内确认收货'],
        '退货已签收，请及时确认收货',
        '确认收货时限已到，请查看最新进度',
      )
    case 'transit':
      if (isReturnBy(afterSale, 'ownExpress') && sellerReceiveDeadline)
        return ['买家已寄回商品，', remainingTime(sellerReceiveDeadline, now), '后自动确认收货并退款']
      if (owesDifference(afterSale, 'seller')) return ['退货运费待补付，请查看详情处理']
  }
  return [plainReminders[state] ?? '请查看售后详情']
}
