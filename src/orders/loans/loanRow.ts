import { getFloorTime } from '@/foundation/format/dates'
import { post } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import {
  daysLeft,
  isLoanIn,
  isOnLoan,
  tellsCheckResults,
  loanActions,
  loanDetail,
  type LoanAction,
  type LoanRow,
} from '@/loans/shared/orderLoan'

/** A row that was read again on its own also carries whether it is overdue, and the server's count of those days. */
export type ListedLoan = LoanRow & { yuqi?: boolean; overdueDay?: Code }

export const rowActionNames = {
  pay: '支 付',
  take: '我要取书',
  confirmArrival: '已送达',
  buyOut: '买下图书',
  renew: '续 借',
  giveBack: '还 书',
  rate: '去评价',
} satisfies Partial<Record<LoanAction, string>>

export type RowAction = keyof typeof rowActionNames

/** The buttons of a row, the main one last. Cancelling and paying debts are left to the slip. */
export function rowActions(order: LoanRow): RowAction[] {
  if (isLoanIn(order, 'toTake')) return ['take']
  if (isLoanIn(order, 'toBring')) return ['confirmArrival']
  return loanActions(order).filter((action): action is RowAction => action in rowActionNames)
}

/** Whole days until the deadline, below 0 when overdue; NaN when unknown. */
function daysToGo(order: ListedLoan) {
  if (order.yuqi === undefined) return Number(order.calculateOverdueDay ?? NaN)
  if (!order.yuqi) return Math.max(0, daysLeft(order))
  return -Number(order.overdueDay) || getFloorTime(order.deadline, 1, 'day')
}

export function dueText(order: ListedLoan) {
  const days = daysToGo(order)
  if (!isOnLoan(order) || Number.isNaN(days)) return undefined
  return { text: days < 0 ? `逾期${-days}天` : days ? `剩余${days}天` : '今日到期', late: days < 0 }
}

/** What the check of the returned books has found; `mild` when it only warns. */
export function checkNotice(order: LoanRow) {
  if (!isLoanIn(order, 'toCompensate', 'done')) return undefined
  const { checkUnqualified, checkWarnNum } = order
  if (!Number(checkUnqualified))
    return Number(checkWarnNum) ? { text: `${checkWarnNum}本图书核验异常`, mild: true } : undefined
  if (!tellsCheckResults(order)) return undefined
  const demand = isLoanIn(order, 'toCompensate') ? '，需赔偿处理' : ''
  return { text: `${checkUnqualified}本图书核验异常${demand}`, mild: false }
}

/** Reads one row again; nothing when it could not be read. */
export async function rereadLoan(row: ListedLoan): Promise<ListedLoan | undefined> {
  const { id: orderId } = row
  const detail = (await loanDetail(orderId)).data
  if (detail?.status == null) return undefined
  // Only the list promises the pavilion's kind, on which the renewal offer depends.
  const order = { ...detail, warehouseType: detail.warehouseType ?? row.warehouseType }
  if (!isOnLoan(order)) return order
  const fee = await post<{ overdueDay?: Code }>('/client/orderLoan/returnFeeCalculate', { orderId })
  return { ...order, yuqi: getFloorTime(order.deadline, 1, 'day') < 0, overdueDay: fee.data?.overdueDay }
}
