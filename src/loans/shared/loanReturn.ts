import type { Bill } from '@/foundation/pay/usePayment'
import { getData, success } from '@/foundation/request'
import { isReturning, type OrderLoan } from './orderLoan'

/** Said where the payment of an overdue fee has failed: the reader may have left the books at the pavilion. */
export const notReturned = '还书未完成，支付后才算归还'

/** The overdue fee and the return are one request; a loan becomes `orderType` 2 once its return is on record. */
export const returnBill = (orderId: string) =>
  ({
    key: `loanReturn:${orderId}`,
    async state() {
      const reply = await getData<OrderLoan>('/client/orderLoan/detail', { orderId }, 'wutip')
      if (!success(reply) || reply.data?.orderType == null) return undefined
      return isReturning(reply.data) ? 'paid' : 'due'
    },
  }) satisfies Pick<Bill, 'key' | 'state'>
