import { ref, type Ref } from 'vue'
import { payRow, postPayment } from '@/foundation/pay/payments'
import { getData, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { isOverdue, type OrderLoan } from '../shared/orderLoan'
import type { PayLoan } from './useLoanPayment'

/** Leads to buying the books of a loan; overdue days are paid first. */
export function useBuyOut(order: Ref<OrderLoan | undefined>, payLoan: PayLoan) {
  const overduceShow = ref(false)
  const overduceDay = ref(0)

  const buyBooksFunc = useAction(async () => {
    const { id: orderId } = order.value!
    const calculateOverdueDay = Number(order.value!.calculateOverdueDay)
    if (calculateOverdueDay < 0) {
      overduceDay.value = -calculateOverdueDay
      overduceShow.value = true
      return
    }
    const fields = { orderId, pageFlag: false }
    const reply = await getData<unknown[]>('/client/orderLoan/queryOrderLoanSecondBuy', fields)
    if (!success(reply)) return
    if (reply.data?.length) await openPage('/pagesmy/pages/other/buyBooks', { orderId })
    else showToast('订单中所有图书不支持买下')
  })

  function clickOverduceBtn(time: number, row: number) {
    const { id: orderId } = order.value!
    const path = row === payRow.wechat ? '/client/orderLoan/renew' : '/client/orderLoan/renewByRemainingPay'
    return payLoan({
      key: `loanOverdueDays:${orderId}`,
      owes: isOverdue,
      row,
      prepayOnly: true,
      request: () => postPayment(path, { orderId, time, checkMaxDay: false }),
      sheet: overduceShow,
      paid: (tradeNo) =>
        openPage('/pagesmy/pages/other/paySuccessAddtime', {
          isOverduce: 1,
          orderId,
          ...(tradeNo ? { tradeNo } : { payStatus: 1 }),
        }),
    })
  }

  return { overduceShow, overduceDay, buyBooksFunc, clickOverduceBtn }
}
