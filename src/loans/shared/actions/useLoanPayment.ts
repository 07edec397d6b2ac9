import { usePayment, type Payment } from '@/foundation/pay/usePayment'
import { topPage, usePage } from '@/runtime/pages'
import { isCancelled, type LoanAction, type OrderLoan } from '../orderLoan'

/** The page on which a loan's actions are offered. */
export interface LoanHost {
  /** The loan's own slip, the list of loans, or the recent orders of every kind. */
  place: 'slip' | 'list' | 'recent'
  /** Reads the order after a step or a lost answer, and shows it anew; nothing when it could not be read. */
  reread: (orderId: string) => Promise<OrderLoan | undefined>
  /** Shows the order anew after it has changed. */
  changed: (orderId: string) => unknown
  /** Runs in place of `changed` after the special renewal. */
  renewed?: () => unknown
  /** Runs before a payment or a way to another page that may change the order. */
  leaving?: (order: OrderLoan, step: LoanAction | 'payOverdueDays') => unknown
}

interface LoanBill extends Omit<Payment, 'state'> {
  loan: OrderLoan
  /** Whether the order still asks for this payment. */
  owes: (order: OrderLoan) => boolean
  changed?: LoanHost['changed']
}

/** Pays what a loan owes. */
export function useLoanPayment(host: LoanHost) {
  const page = usePage()
  const { pay } = usePayment()

  return ({ loan, owes, changed = host.changed, ...payment }: LoanBill) =>
    pay({
      ...payment,
      async state() {
        const order = await host.reread(loan.id)
        if (order?.status == null) return undefined
        if (isCancelled(order)) return 'gone'
        return owes(order) ? 'due' : 'paid'
      },
      async paid(tradeNo) {
        await payment.paid(tradeNo)
        // Under a result page the order is read when the page shows again.
        if (topPage() === page) await changed(loan.id)
      },
    })
}

export type PayLoan = ReturnType<typeof useLoanPayment>
