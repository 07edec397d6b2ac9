import { usePayment, type Payment } from '@/foundation/pay/usePayment'
import { loanStatus, type OrderLoan } from '../shared/orderLoan'

interface LoanBill extends Omit<Payment, 'state'> {
  /** Whether the order still asks for this payment. */
  owes: (order: OrderLoan) => boolean
}

/** Pays what a loan owes. `reread` shows the order anew and answers it; nothing when it could not be read. */
export function useLoanPayment(reread: () => Promise<OrderLoan | undefined>) {
  const { pay } = usePayment()

  return ({ owes, ...payment }: LoanBill) =>
    pay({
      ...payment,
      async state() {
        const order = await reread()
        if (order?.status == null) return undefined
        if (Number(order.status) === loanStatus.cancelled) return 'gone'
        return owes(order) ? 'due' : 'paid'
      },
      async paid(tradeNo) {
        await payment.paid(tradeNo)
        await reread()
      },
    })
}

export type PayLoan = ReturnType<typeof useLoanPayment>
