import type { Amount } from '@/foundation/money'
import { getData, postJson, success } from '@/foundation/request'
import { isMember, type UserHome } from '@/foundation/records/user'
import type { LoanedBook } from '@/payment/sheets/pricingLimits.vue'
import type { SettlementRow } from '@/foundation/records/settlementHandOver'

/** What the dialog for members shows who would hold more than they may free of rent. */
export interface PriceLimit {
  fixedPriceLimit: Amount
  /** The books on loan, which count too. */
  listing: LoanedBook[]
}

interface Counted {
  exceedingLimit: Amount
  fixedPriceLimit: Amount
  orderLoanItems?: LoanedBook[] | null
}

/**
 * The limit that these books would exceed, or null: the reader is no member, or stays within it. Nothing when that
 * could not be found out, of which the reader has been told.
 */
export async function exceededLimit(
  bookList: readonly SettlementRow[],
): Promise<PriceLimit | null | undefined> {
  const profile = await getData<UserHome | null>('/client/userHome/query')
  if (!success(profile)) return
  if (!isMember((profile.data as UserHome | null) ?? {})) return null
  const reply = await postJson<Counted>('/client/orderLoan/vipFixedPriceCalculate', {
    orderLoanItems: bookList,
  })
  if (!success(reply)) return
  const { exceedingLimit, fixedPriceLimit, orderLoanItems } = reply.data as Counted
  return Number(exceedingLimit) ? { fixedPriceLimit, listing: orderLoanItems ?? [] } : null
}
