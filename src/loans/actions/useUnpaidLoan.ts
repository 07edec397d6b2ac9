import { ref, shallowRef, type Ref } from 'vue'
import { writePaidOrder } from '@/basket/payResult/paidOrder'
import { payOrder, type PayMethod } from '@/foundation/payments'
import { post, success } from '@/foundation/request'
import { useAction } from '@/foundation/useAction'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { openPage } from '@/runtime/pages'
import { loanActions, type OrderLoan } from '../orderLoan'
import type { usePayOnce } from './usePayOnce'

/** Pays an order that stands unpaid: just made, given up in WeChat, or lost on the way. */
export function useUnpaidLoan(order: Ref<OrderLoan | undefined>, payOnce: ReturnType<typeof usePayOnce>) {
  const settlementPayShow = ref(false)
  const feeCalculateDetail = shallowRef<FeeCalculateDetail>({})

  const settlementSubmit = useAction(async () => {
    const { id: orderId, freeLoanFeeType } = order.value!
    const reply = await post<FeeCalculateDetail>('/client/orderLoan/feeCalculateByOrder', {
      orderId,
      shareBeanFlag: false,
    })
    if (!success(reply)) return
    feeCalculateDetail.value = { ...reply.data, orderId, freeLoanFeeType: freeLoanFeeType ?? undefined }
    settlementPayShow.value = true
  })

  /** Pays as the sheet says: the rows of fee and deposit, -1 without one. */
  function settlementPay(row: number, depositRow: number, shareBeanFlag: boolean) {
    const { id: orderId } = order.value!
    writePaidOrder(orderId)
    return payOnce({
      owes: (read) => loanActions(read).includes('pay'),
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
