// What the buyer reads of an after-sale.
import type { Moment } from '@/foundation/format/dates'
import { orZero } from '@/foundation/money'
import { isSet } from '@/foundation/records/sparse'
import { isStudyOrderIn } from '@/orders/shared/studyOrder'
import { formatDate } from '../../../common/dateTexts'
import { isPlatformReturnLogistics } from '../../../common/logistics'
import { maskMobile, maskName } from '../../../common/masking'
import {
  afterSaleState,
  closeTypes,
  freightAwaitingConfirmation,
  freightPayerOf,
  freightRefundDeduction,
  isReturn,
  isReturnBy,
  originalRefundAmount,
  owesDifference,
  paysReturn,
  refundTotal,
  remainingTime,
  returnCompensationAmount,
  type AfterSaleState,
  type StudyAfterSale,
} from '../../afterSaleRules'
import {
  goesByExpress,
  isDropoff,
  kindText,
  openCompensation,
  payerText,
  reasonOf,
  returnAddressOf,
  yuan,
  type AfterSaleCase,
} from '../afterSaleCase'
import {
  contactSupport,
  copiedFact,
  fact,
  picturesFact,
  platformCard,
  present,
  waybillFact,
  type Card,
} from '../cards'
import { hasReceived } from './application'

function freightPayer(sale: StudyAfterSale) {
  const payer = freightPayerOf(sale)
  return isSet(payer) ? payerText(payer) : '待卖家确认'
}

export function freightTip(sale: StudyAfterSale, isBookingPickup = false) {
  if (paysReturn(sale, 'seller')) return '退货运费由卖家承担，你无需支付'
  return isBookingPickup ? '退货运费由你预付，实际费用确认后多退少补' : `退货运费${freightPayer(sale)}`
}

const titles: Record<AfterSaleState, string> = {
  pending: '等待卖家处理',
  freightPending: '等待卖家支付运费',
  returning: '等待寄回商品',
  pickup: '等待快递取件',
  transit: '等待卖家确认收货',
  received: '等待卖家确认收货',
  processing: '退款处理中',
  success: '退款成功',
  rejected: '卖家拒绝退款',
  closed: '售后已关闭',
  failed: '退款异常',
}

export function detailTitle(shown: AfterSaleCase) {
  const state = afterSaleState(shown.sale)
  return state === 'returning' && isDropoff(shown) ? '等待自行送回' : titles[state]
}

/** The main line of the status card, and the muted ones under it. */
export function statusLines(shown: AfterSaleCase, now: number): string[] {
  const { sale, order } = shown
  const left = (deadline: Moment) => remainingTime(deadline, now)
  const automatic = '超时未处理，系统将自动确认并退款'
  const toReceive = sale.sellerReceiveDeadline
  switch (afterSaleState(sale)) {
    case 'pending':
      return [
        `卖家需在 ${left(sale.sellerHandleDeadline)} 内处理`,
        `超时未处理，系统将自动同意${isReturn(sale) ? '退货退款' : '退款'}`,
      ]
    case 'freightPending':
      return ['卖家已同意退货，等待卖家支付取件运费']
    case 'returning':
      return [
        `请在 ${left(sale.buyerReturnDeadline)} 内${isDropoff(shown) ? '将商品送至卖家' : '寄回商品'}`,
        '逾期未完成退货操作，申请将自动关闭',
      ]
    case 'pickup': {
      const times = present(formatDate(sale.returnPickupStartTime), formatDate(sale.returnPickupEndTime))
      return ['预约成功，等待快递员上门取件', times.join(' 至 ')]
    }
    case 'transit':
      return isReturnBy(sale, 'ownExpress') && toReceive
        ? [`退货已寄出，卖家需在 ${left(toReceive)} 内确认收货`, automatic]
        : ['退货商品已寄出，等待卖家收货']
    case 'received':
      return toReceive ? [`退货已签收，卖家需在 ${left(toReceive)} 内确认收货并退款`, automatic] : []
    case 'processing': {
      const isStillComing = !isReturn(sale) && !hasReceived(order, sale) && isStudyOrderIn(order, 'sent')
      return [
        isReturn(sale) ? '卖家已确认收到退货' : '卖家已同意退款，无需寄回商品',
        '预计1—3个工作日原路退回',
        isStillComing ? '如快递继续派送，请联系卖家协调拒收' : '',
      ]
    }
    case 'success':
      return [`¥${originalRefundAmount(sale)} 已退回原支付账户`]
    case 'rejected':
      return ['', hasReceived(order, sale) ? '请联系卖家协商或重新申请' : '订单继续配送，可联系卖家协商']
    case 'closed':
      return ['', Number(sale.closeType) === closeTypes.withdrawn ? '本次申请已由你撤销' : '本次售后已关闭']
    case 'failed':
      return []
  }
}

const reasonLabels: Partial<Record<AfterSaleState, string>> = {
  rejected: '拒绝原因',
  closed: '关闭原因',
  failed: '退款说明',
}

export function endReason(sale: StudyAfterSale) {
  const label = reasonLabels[afterSaleState(sale)]
  const text = sale.closeReason || sale.sellerRejectReason || sale.platformRemark || '请联系客服了解详情'
  return label ? { label, text } : undefined
}

function logisticsCard({ sale }: AfterSaleCase): Card | undefined {
  const state = afterSaleState(sale)
  const hasArrived = ['received', 'processing', 'success'].includes(state)
  if (!sale.expressOrderId || !(isPlatformReturnLogistics(sale) || hasArrived || state === 'transit')) return
  const underway = state === 'pickup' ? '待揽收' : state === 'transit' ? '运输中' : ''
  return {
    title: '退货物流',
    aside: sale.returnDeliveredTime || hasArrived ? '已签收' : underway,
    facts: [fact('物流公司', sale.expressCompany || '暂无'), waybillFact(sale)],
  }
}

/** The cards about the way back. `booked` is what the shipping panel holds, until the record has its own. */
export function returnCards(shown: AfterSaleCase, booked: Record<'name' | 'mobile' | 'address', string>) {
  const { sale, bookstore } = shown
  const state = afterSaleState(sale)
  const contact = [
    maskName(sale.pickupContact || booked.name),
    maskMobile(sale.pickupMobile || booked.mobile),
  ]
  const isHandedOver = isReturn(sale) && isDropoff(shown) && (state === 'processing' || state === 'success')
  return present<Card>(
    owesDifference(sale, 'buyer') && {
      title: '退货运费待支付',
      facts: [
        fact('实际运费', yuan(sale.actualReturnFreight)),
        fact('待支付运费', yuan(sale.freightDifference), { strong: true }),
      ],
      note: '退货运费由你承担，请支付快递揽收后确认的运费。',
    },
    goesByExpress(shown) &&
      state === 'returning' && {
        title: '退货信息',
        facts: [
          fact('收货人', bookstore.bookstoreName || '卖家'),
          copiedFact('联系电话', maskMobile(bookstore.contactMobile)),
          copiedFact('退货地址', returnAddressOf(shown), '暂无地址'),
          fact('退货运费', freightTip(sale)),
        ],
      },
    state === 'pickup' && {
      title: '取件信息',
      facts: [fact('联系人', contact.join(' ')), fact('取件地址', sale.pickupAddress || booked.address)],
      note: '取件异常时可联系卖家或客服协助处理',
      link: contactSupport,
    },
    goesByExpress(shown) && logisticsCard(shown),
    isHandedOver && {
      title: '退货信息',
      facts: [fact('自行送回', bookstore.bookstoreName || '个人书房')],
      note: present('卖家已确认收到商品', formatDate(sale.returnPickupVerifyTime)).join(' · '),
    },
  )
}

/** The seller pays the return, and the record names no amount: the phone estimates one. */
export const needsEstimate = (shown: AfterSaleCase) =>
  goesByExpress(shown) &&
  paysReturn(shown.sale, 'seller') &&
  !(orZero(shown.sale.actualReturnFreight) > 0) &&
  !orZero(shown.sale.estimatedReturnFreight)

function returnFreightLabel(sale: StudyAfterSale, estimate?: string) {
  const expected = paysReturn(sale, 'seller') ? orZero(sale.estimatedReturnFreight) || estimate : 0
  const freight = [sale.actualReturnFreight, expected].find((amount) => orZero(amount) > 0)
  return freight ? yuan(freight) : '按实际运费结算'
}

const compensationTexts: Record<number, string> = {
  1: '待补偿至余额',
  2: '已补偿至余额',
  3: '待卖家补付至余额',
}

const compensationText = (sale: StudyAfterSale) =>
  openCompensation(sale) === 'review'
    ? '退货运费凭证待核验，请联系客服'
    : (compensationTexts[Number(sale.returnCompensationStatus)] ?? '待卖家核验后补偿至余额')

function refundCard(shown: AfterSaleCase, estimate?: string): Card {
  const { sale } = shown
  const isRefunded = afterSaleState(sale) === 'success'
  const [compensation, deduction] = [returnCompensationAmount(sale), freightRefundDeduction(sale)]
  return {
    facts: present(
      fact('售后方式', kindText(sale)),
      !isRefunded && fact('退款原因', reasonOf(sale, shown.order) || '未填写'),
      fact('商品退款', yuan(sale.goodsRefundAmount)),
      orZero(sale.freightRefundAmount) > 0 && fact('原订单运费退款', yuan(sale.freightRefundAmount)),
      goesByExpress(shown) &&
        fact('退货快递费用', `${returnFreightLabel(sale, estimate)} ${freightPayer(sale)}`),
      orZero(compensation) && fact('退货运费补偿', `¥${compensation} · ${compensationText(sale)}`),
      orZero(deduction) &&
        fact(
          isSet(sale.freightRefundDeductionAmount) ? '退货运费抵扣' : '预计抵扣退货运费',
          `−¥${deduction}`,
        ),
      fact(isRefunded ? '实际退款合计' : '预计退款合计', yuan(refundTotal(sale)), { strong: true }),
      fact('商品退款方式', `¥${originalRefundAmount(sale)} 原支付账户`),
      isRefunded
        ? fact('退款完成时间', formatDate(sale.refundTime || sale.finishTime))
        : fact('申请说明', sale.reasonDescription || '无补充说明'),
      picturesFact('申请凭证', sale.evidenceImageIds),
    ),
    note: freightAwaitingConfirmation(sale)
      ? '退货已确认，正在核算实际运费；核定后从退款中抵扣，剩余款项原路退回。'
      : '',
  }
}

export const recordCards = (shown: AfterSaleCase, orderId: string, estimate?: string) =>
  present<Card>(refundCard(shown, estimate), platformCard(shown.sale, goesByExpress(shown)), {
    facts: [
      copiedFact('售后编号', shown.sale.id),
      fact('申请时间', formatDate(shown.sale.applyTime)),
      copiedFact('订单编号', orderId),
    ],
  })
