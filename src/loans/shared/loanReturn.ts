import type { Ref } from 'vue'
import type { BillState } from '@/foundation/pay/usePayment'
import { getData, success } from '@/foundation/request'
import { hideToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import { isReturning, type OrderLoan } from './orderLoan'

/** Said where the payment of an overdue fee has failed: the reader may have left the books at the pavilion. */
export const notReturned = '还书未完成，支付后才算归还'

/**
 * The overdue fee and the return are one request; a loan becomes `orderType` 2 once its return is on record. `finish` shows
 * that it is.
 */
export function useReturnBill(orderId: string, sheet: Ref<boolean>, finish: () => unknown) {
  const page = usePage()

  async function state(): Promise<BillState | undefined> {
    const reply = await getData<OrderLoan>('/client/orderLoan/detail', { orderId }, 'wutip')
    if (!success(reply) || reply.data?.orderType == null) return undefined
    return isReturning(reply.data) ? 'paid' : 'due'
  }

  /** A request may have gone through though its answer was lost, or though it was refused: the network sends some twice. */
  async function finishIfReturned() {
    if ((await state()) !== 'paid') return false
    if (topPage() !== page) return true
    hideToast()
    sheet.value = false
    await finish()
    return true
  }

  // Nobody waits after a refusal: the next try may begin.
  const refused = () => void finishIfReturned()
  return { bill: { key: `loanReturn:${orderId}`, state, sheet, refused }, finishIfReturned }
}
