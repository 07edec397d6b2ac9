import { ref, shallowRef, type Ref } from 'vue'
import { payOrder } from '@/foundation/pay/payments'
import { post, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { PayLoan } from './useLoanPayment'

/** Pays an order that stands unpaid: just made, given up in WeChat, or lost on the way. */
export function useUnpaidLoan(order: Ref<OrderLoan | undefined>, reread: () => unknown, payLoan: PayLoan) {
  const settlementPayShow = ref(false)
  const feeCalculateDetail = shallowRef<FeeCalculateDetail>({})

  const settlementSubmit = useAction(async () => {
    const { id: orderId, freeLoanFeeType } = order.value!
    const fields = { orderId, shareBeanFlag: false }
    const reply = await post<FeeCalculateDetail>('/client/orderLoan/feeCalculateByOrder', fields, true)
    // After a refusal the slip is stale: the order has been paid since, or has lapsed.
    if (!success(reply)) return reply && reread()
    if (!reply.data) return showToast('获取订单费用失败')
    feeCalculateDetail.value = { ...reply.data, orderId, freeLoanFeeType: freeLoanFeeType ?? undefined }
    settlementPayShow.value = true
  })

  function settlementPay(row: number, depositRow: number, shareBeanFlag: boolean) {
    const { id: orderId } = order.value!
    return payLoan({
      key: `loan:${orderId}`,
      order: { orderId },
      owes: (read) => loanActions(read).includes('pay'),
      row,
      depositRow,
      request: (methods) => payOrder('payremaining', { orderId, ...methods, shareBeanFlag }),
      sheet: settlementPayShow,
      paid: (tradeNo) => openPage('/pagesbookBasket/pages/paySuccess', { zaici: 1, booktype: 0, tradeNo }),
    })
  }

  return { settlementPayShow, feeCalculateDetail, settlementSubmit, settlementPay }
}
