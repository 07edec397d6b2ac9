import { ref, shallowRef, type Ref } from 'vue'
import { writePaidOrder } from '../shared/paidOrder'
import { payOrder, type PayMethod } from '@/foundation/pay/payments'
import { post, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { openPage } from '@/runtime/pages'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { Reread, usePayOnce } from './usePayOnce'

/** Pays an order that stands unpaid: just made, given up in WeChat, or lost on the way. */
export function useUnpaidLoan(
  order: Ref<OrderLoan | undefined>,
  reread: Reread,
  payOnce: ReturnType<typeof usePayOnce>,
) {
  const settlementPayShow = ref(false)
  const feeCalculateDetail = shallowRef<FeeCalculateDetail>({})

  const owes = (read: OrderLoan) => loanActions(read).includes('pay')

  const settlementSubmit = useAction(async () => {
    const { id: orderId } = order.value!
    const fields = { orderId, shareBeanFlag: false }
    const [reply, read] = await Promise.all([
      post<FeeCalculateDetail>('/client/orderLoan/feeCalculateByOrder', fields),
      reread(),
    ])
    // The payment may have arrived since, or the order lapsed.
    if (!success(reply) || !read || !owes(read)) return
    const freeLoanFeeType = read.freeLoanFeeType ?? undefined
    feeCalculateDetail.value = { ...reply.data, orderId, freeLoanFeeType }
    settlementPayShow.value = true
  })

  /** Pays as the sheet says: the rows of fee and deposit, -1 without one. */
  function settlementPay(row: number, depositRow: number, shareBeanFlag: boolean) {
    const { id: orderId } = order.value!
    writePaidOrder(orderId)
    return payOnce({
      owes,
      request: () =>
        payOrder('payremaining', {
          orderId,
          payMethod: (2 - row) as PayMethod,
          depositPayMethod: (2 - depositRow) as PayMethod,
          shareBeanFlag,
        }),
      sheet: settlementPayShow,
      paid: (tradeNo) => openPage('/pagesbookBasket/pages/paySuccess', { zaici: 1, booktype: 0, tradeNo }),
    })
  }

  return { settlementPayShow, feeCalculateDetail, settlementSubmit, settlementPay }
}
