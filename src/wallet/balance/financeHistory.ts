import type { DateText } from '@/foundation/format/dates'
import type { Amount } from '@/foundation/money'
import { ledgerKind, ledgerName, organizeLedgerName, type LedgerEntry } from '@/foundation/status/ledgerNames'
import type { Code } from '@/foundation/status/orderStates'
import { openPage } from '@/runtime/pages'

/** One movement of a balance. The codes of `type` and `orderType` differ between users and organisations. */
export interface FinanceHistory extends LedgerEntry {
  id: string
  date?: DateText
  amount?: Amount
  /** The balance afterwards. */
  remaining?: Amount
  status?: Code
  orderId?: string | null
}

const deposit = '/pagesmy/pages/deposit/dealDetails'
const order = '/pagesmy/pages/balance/shareBorrowing'
const transfer = '/pagesmy/pages/balance/transactionRecharge'
const refund = '/pagesmy/pages/balance/compensationIncome'

const kinds = {
  depositPaid: { outgoing: true, icon: 'i-tabler-shield-check', page: deposit },
  depositBack: { outgoing: false, icon: 'i-tabler-arrow-back-up', page: deposit },
  expense: { outgoing: true, icon: 'i-tabler-shopping-bag', page: order },
  income: { outgoing: false, icon: 'i-tabler-coins', page: order },
  recharge: { outgoing: false, icon: 'i-tabler-wallet', page: transfer },
  withdrawal: { outgoing: true, icon: 'i-tabler-cash-banknote', page: transfer },
  bonus: { outgoing: false, icon: 'i-tabler-gift', page: transfer },
  refund: { outgoing: false, icon: 'i-tabler-arrow-back-up', page: refund },
  unknown: { outgoing: false, icon: 'i-tabler-receipt', page: undefined },
} as const

/** What an entry is called, its icon and direction, and the page that shows it. */
export function describeEntry(entry: LedgerEntry, organization: boolean) {
  const { type = 'unknown' } = ledgerKind(entry, organization)
  return { ...kinds[type], name: (organization ? organizeLedgerName : ledgerName)(entry) }
}

export function openEntry(entry: FinanceHistory, organization: boolean) {
  const { page, outgoing } = describeEntry(entry, organization)
  const type = organization ? 'organization' : ''
  if (page) void openPage(page, { id: entry.id, distinguish: Number(outgoing), type })
}
