import { addressOf, type PageAddress } from '@/runtime/pages'
import { sharePageOf } from '@/sharing/shared/bookShare'
import type { FinanceHistory } from '../balance/financeHistory'

export const isUsedBook = ({ orderType }: FinanceHistory, organization: boolean) =>
  Number(orderType) === (organization ? 5 : 15)

/** The order behind an expense or an income: how its number is shown, and the page of it that may be opened. */
export function orderOfEntry(
  entry: FinanceHistory,
  organization: boolean,
): { label: string; value: string; page?: PageAddress } | undefined {
  const [type, orderType] = [Number(entry.type), Number(entry.orderType)]
  const orderId = String(entry.orderId ?? '')
  // Of used books the entry tells neither the side nor the kind of the order, so no page can be opened.
  if (isUsedBook(entry, organization)) return orderId ? { label: '订单号', value: orderId } : undefined
  const share = sharePageOf({ id: orderId, status: entry.status })

  if (organization) {
    if (orderType !== 1 && orderType !== 4) return
    return { label: '借书单号', value: orderId, page: type === 2 ? share : undefined }
  }
  if (![1, 2, 3].includes(orderType)) return
  const label = orderType === 2 ? '共享单号' : '借书单号'
  // Such an income comes from somebody else's loan.
  if (orderType !== 1 && type === 4) return { label, value: orderId && `${orderId.slice(0, -6)}******` }
  if (orderType === 2) return { label, value: orderId, page: type === 3 ? share : undefined }
  return { label, value: orderId, page: addressOf('/pageshome/pages/other/loanSlipDetails', { id: orderId }) }
}
