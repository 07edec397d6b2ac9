import type { Ref } from 'vue'
import { queryPayResult, resultPending, runPayment } from '@/foundation/pay/payments'
import { useAction } from '@/foundation/async/useAction'
import { hideToast, showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import type { OrderLoan } from '../shared/orderLoan'

/** Shows an order as it stands now, and answers it; nothing when it could not be read. */
export type Reread = () => Promise<OrderLoan | undefined>

interface Bill {
  /** Whether the order still asks for this payment. */
  owes: (order: OrderLoan) => boolean
  request: Parameters<typeof runPayment>[0]
  /** Stands on the screen while the server is asked. */
  title?: string
  /** Whether the sheet from which it is paid is open; a refused payment leaves it so for another try. */
  sheet?: Ref<boolean>
  /** What follows, with the number of the trade when WeChat has taken the money. */
  paid: (tradeNo?: string) => unknown
}

/** How a trade stands, without waiting for it. */
function askOnce(tradeNo: string) {
  let asked = false
  return queryPayResult(tradeNo, () => !asked && (asked = true))
}

/**
 * Pays for a loan, and never twice: after an answer that was lost, or while the order hasn't heard from WeChat, the
 * server is asked what has become of the last payment before another is made.
 */
export function usePayOnce(reread: Reread) {
  const page = usePage()
  /** The last payment, as long as it isn't known how it ended. */
  let last: { owes: Bill['owes']; tradeNo?: string } | undefined

  return useAction(async ({ owes, request, title, sheet, paid }: Bill) => {
    const close = () => sheet && (sheet.value = false)
    if (last) {
      const order = await reread()
      if (!order) return
      if (last.tradeNo && last.owes(order) && (await askOnce(last.tradeNo)) !== 'FAIL') {
        showToast(resultPending)
        return close()
      }
      last = undefined
      if (!owes(order)) return close()
    }

    const { outcome, tradeNo, reply } = await runPayment(request, title)
    if (outcome !== 'refused') close()
    if (outcome !== 'cancelled') last = { owes, tradeNo }
    if (['settled', 'paid'].includes(outcome) && topPage() === page) await paid(tradeNo)

    const order = await reread()
    if (order && !owes(order)) {
      close()
      if (!reply && topPage() === page) {
        // Only the answer was lost, not the payment.
        hideToast()
        await paid()
      }
    }
    if (order && !(tradeNo && owes(order))) last = undefined
  })
}
