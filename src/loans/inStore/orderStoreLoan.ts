import { momentOf, timeSub, timezhuan, type DateText } from '@/foundation/format/dates'
import { formatDuration } from '@/foundation/format/durations'
import { fixed, type Amount } from '@/foundation/money'
import type { BillState } from '@/foundation/pay/usePayment'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { Code } from '@/foundation/status/orderStates'
import { isMemberLoan } from '@/payment/feeCalculateDetail'
import { isRunning } from './storeLoanStatus'

/** One copy that is read in the pavilion: free when it is back in its lattice by `finishTime`. */
export type OrderStoreLoan = Sparse<{
  startTime: string
  finishTime: string
  warehouseType: Code
  /** See `vipTypes`. */
  vipType: Code
}>

/** What ending the loan costs now; `deadline` is the time of the return. */
export type StoreLoanFee = Sparse<{ overdueFee: Amount; deadline: string }>

/** The time left, or the time by which the loan is `over`; nothing without a `finishTime`. */
export function countOf(finishTime: DateText, now: number) {
  const left = Math.trunc((momentOf(finishTime) - now) / 1000)
  if (Number.isNaN(left)) return
  const parts = timezhuan(Math.abs(left))
    .map((figure, index) => ({ figure: Number(figure), unit: ['小时', '分', '秒'][index]! }))
    .filter(({ figure }) => figure)
  return { over: left < 0, parts }
}

/** From the end of the free time to the return. */
export const overtimeText = ({ finishTime, startTime }: OrderStoreLoan, { deadline }: StoreLoanFee) =>
  formatDuration(timeSub(deadline, finishTime || startTime, 'second'), { zeroText: '不足1秒' })

export function feeText(loan: OrderStoreLoan, fee: number) {
  if (!fee && isMembersOnly(loan)) return '内部免费'
  if (!fee && isMemberLoan(loan)) return '会员免费'
  return `¥${fixed(fee)}`
}

/** Whether the loan still runs. Only its row in the reader's list has a state. */
export async function storeLoanState(orderId: string): Promise<BillState | undefined> {
  const fields = { pageNum: 1, pageSize: 10, searchName: '' }
  const reply = await getData<Rows<{ loanOrderId?: Code; status?: Code }>>(
    '/client/orderStoreLoan/query',
    fields,
    'wutip',
  )
  const status = rowsOf(reply)?.find(({ loanOrderId }) => String(loanOrderId) === orderId)?.status
  if (status != null) return isRunning({ status }) ? 'due' : 'paid'
}
