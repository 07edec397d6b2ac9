import type { Amount } from '@/foundation/money'
import { getData, postJson, success } from '@/foundation/request'
import { queryUserHome, isMember } from '@/foundation/records/user'
import type { LoanedBook } from '@/payment/sheets/pricingLimits.vue'
import type { SettlementRow } from '@/foundation/records/settlementHandOver'

/** For the dialog that opens when a member's books exceed the rent-free price limit. */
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
 * The limit that these books would exceed; null for a non-member or within the limit; undefined after a failed
 * request, which has been toasted.
 */
export async function exceededLimit(
  bookList: readonly SettlementRow[],
): Promise<PriceLimit | null | undefined> {
  const profile = await queryUserHome(getData)
  if (!success(profile)) return
  if (!isMember(profile.data ?? {})) return null
  const reply = await postJson<Counted>('/client/orderLoan/vipFixedPriceCalculate', {
    orderLoanItems: bookList,
  })
  if (!success(reply)) return
  const { exceedingLimit, fixedPriceLimit, orderLoanItems } = reply.data ?? {}
  return Number(exceedingLimit) ? { fixedPriceLimit, listing: orderLoanItems ?? [] } : null
}
