import { reactive } from 'vue'
import {
  readSettlement,
  writeSettlement,
  type Settlement,
  type SettlementRow,
} from '@/foundation/records/settlementHandOver'
import { showToast } from '@/runtime/overlays'
import { openPage, replacePage, type PageAddress } from '@/runtime/pages'
import { findNewOrder } from '../checkout/lostPurchase'
import { usePurchase, type PurchaseTerms } from '../checkout/usePurchase'
import type { Ending } from '../checkout/usePurchaseOrder'

type OwnTerms = Omit<PurchaseTerms<Settlement>, 'hasBooks' | 'books' | 'findLostOrder' | 'openResult'> & {
  result: PageAddress
}

/** The books that the opener has left in storage. */
export const readNewBooks = () => reactive<Settlement>({ bookList: [], day: 7, ...readSettlement() })

/** What the checkouts of new books and of group buys share: quantities, and a result page that is told the outcome. */
export function useNewBookPurchase(settlement: Settlement, { result, ...terms }: OwnTerms) {
  function openResult({ how, tradeNo }: Ending) {
    const query = tradeNo ? { tradeNo } : { payStatus: how === 'paid' ? 1 : 0 }
    return (how === 'closed' ? openPage : replacePage)(result, query)
  }

  const purchase = usePurchase({
    ...terms,
    hasBooks: () => settlement.bookList.length > 0,
    books: () => settlement,
    findLostOrder: findNewOrder,
    openResult,
  })

  function setAmount(rows: SettlementRow[], amount: number) {
    if (amount < 1) return showToast('购买本书最少为1')
    for (const row of rows) row.amount = amount
    writeSettlement(settlement)
    void purchase.getFeeCalculate()
  }

  return { purchase, setAmount }
}
