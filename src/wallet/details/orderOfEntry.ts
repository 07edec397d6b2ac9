import { ledgerKind } from '@/foundation/status/ledgerNames'
import { addressOf, type PageAddress } from '@/runtime/pages'
import { sharePageOf } from '@/sharing/shared/bookShare'
import type { FinanceHistory } from '../balance/financeHistory'

export const isUsedBook = (entry: FinanceHistory, organization: boolean) =>
  ledgerKind(entry, organization).business === 'usedBook'

/** The order behind an expense or an income: how its number is shown, and the page of it that may be opened. */
export function orderOfEntry(
  entry: FinanceHistory,
  organization: boolean,
): { label: string; value: string; page?: PageAddress } | undefined {
  const { type, business } = ledgerKind(entry, organization)
  const orderId = String(entry.orderId ?? '')
  // Of used books the entry tells neither the side nor the kind of the order, so no page can be opened.
  if (isUsedBook(entry, organization)) return orderId ? { label: '订单号', value: orderId } : undefined
  const share = sharePageOf({ id: orderId, status: entry.status })

  if (organization) {
    if (business !== 'share' && business !== 'compensation') return
    return { label: '借书单号', value: orderId, page: type === 'income' ? share : undefined }
  }
  if (business !== 'loan' && business !== 'share' && business !== 'compensation') return
  const label = business === 'share' ? '共享单号' : '借书单号'
  // Such an income comes from somebody else's loan.
  if (business !== 'loan' && type === 'income')
    return { label, value: orderId && `${orderId.slice(0, -6)}******` }
  if (business === 'share') return { label, value: orderId, page: type === 'expense' ? share : undefined }
  return { label, value: orderId, page: addressOf('/pageshome/pages/other/loanSlipDetails', { id: orderId }) }
}
