import { useLoanActions } from '@/loans/shared/actions/useLoanActions'
import type { LoanHost } from '@/loans/shared/actions/useLoanPayment'
import type { LoanRow } from '@/loans/shared/orderLoan'
import { openPage } from '@/runtime/pages'
import type { RowAction } from './loanRow'

/** What the buttons of loan rows do. "我要取书" leads somewhere else in each list. */
export function useRowActions(host: LoanHost, take: (order: LoanRow) => unknown) {
  const actions = useLoanActions(host)

  const works: Record<RowAction, (order: LoanRow) => unknown> = {
    pay: actions.unpaid.settlementSubmit,
    take,
    confirmArrival: actions.yisonda,
    buyOut: actions.buyOut.buyBooksFunc,
    renew: actions.xujie,
    giveBack: actions.returnBook,
    rate(order) {
      const { id, warehouseCode } = order
      host.leaving?.(order, 'rate')
      return openPage('/pageshome/pages/evaluation', { id, warehouseCode, orderType: 'borrow' })
    },
  }

  return { actions, act: (action: RowAction, order: LoanRow) => works[action](order) }
}
