import type { DateText } from '@/foundation/format/dates'
import { imageAddress, type ImageValue } from '@/foundation/format/images'
import { fixed, type Amount } from '@/foundation/money'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { inAfterSale, modeOf, sellerKeyOfCode } from '@/orders/shared/studyOrder'
import { monthDay } from '../../common/dateTexts'
import { settlementStatus } from './settlementStatus'

type SettlementSummary = Sparse<
  Record<'pendingAmount' | 'frozenAmount' | 'settledAmount' | 'totalIncome', Amount>
>

/** The income of one sold order, on its way into the seller's balance. */
export type StudySettlement = Sparse<{
  id: Code
  orderId: Code
  productName: string
  productImages: ImageValue
  settlementAmount: Amount
  /** See `settlementStatus`. */
  settlementStatus: Code
  /** 1 while an after-sale is being handled */
  afterSaleStatus: Code
  orderStatus: string
  freightPendingReason: string
  freezeReason: string
  availableTime: DateText
  /** 2 pick-up, else courier */
  collectType: Code
}>

export const getSettlementSummary = () =>
  getData<SettlementSummary>('/client/personalBookstore/settlement/summary', {}, 'wutip')

export const queryWaitingSettlements = (pageNum: number, pageSize: number) =>
  getData<Rows<StudySettlement> | StudySettlement[]>(
    '/client/personalBookstore/settlement/list',
    { status: 1, pageNum, pageSize },
    'wutip',
  )

const awaitedSteps: Record<string, string> = {
  P1: '等待卖家发货',
  P2: '等待快递揽收',
  P3: '等待买家确认收货',
  P4: '等待自提核销',
}

function waitingReason(entry: StudySettlement) {
  if (entry.freightPendingReason) return entry.freightPendingReason
  if (inAfterSale(entry)) return '售后处理中 · 结算暂缓'
  if (Number(entry.settlementStatus) === settlementStatus.suspended) return entry.freezeReason || '结算已暂缓'
  const payable = entry.availableTime ? `预计 ${monthDay(entry.availableTime)} 可结算` : '售后期结束后可结算'
  return awaitedSteps[String(entry.orderStatus)] ?? payable
}

export const settlementRow = (entry: StudySettlement, place = 0) => ({
  id: entry.id ?? `at-${place}`,
  orderId: entry.orderId ?? '',
  name: entry.productName || '订单商品',
  price: fixed(Number(entry.settlementAmount) || 0),
  cover: imageAddress(entry.productImages),
  description: waitingReason(entry),
  status: inAfterSale(entry) ? 'refund' : (sellerKeyOfCode(entry.orderStatus) ?? 'done'),
  mode: modeOf(entry),
})

export type SettlementRow = ReturnType<typeof settlementRow>
