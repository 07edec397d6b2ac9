import { computed, ref, shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { payRow, postPayment } from '@/foundation/pay/payments'
import { getData, success } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'
import { openPage, usePage } from '@/runtime/pages'
import { isOverdue, type OrderLoan } from '../orderLoan'
import type { LoanHost, PayLoan } from './useLoanPayment'

/** Leads to buying the books of a loan; overdue days are paid first. */
export function useBuyOut(host: LoanHost, payLoan: PayLoan) {
  const page = usePage()
  const overduceShow = ref(false)
  /** The order that the sheet is for. */
  const overdue = shallowRef<OrderLoan>()
  const overduceDay = computed(() => -Number(overdue.value?.calculateOverdueDay ?? 0))

  async function buyBooksFunc(order: OrderLoan) {
    const { id: orderId } = order
    if (Number(order.calculateOverdueDay) < 0) {
      overdue.value = order
      overduceShow.value = true
      return
    }
    const fields = { orderId, pageFlag: false }
    const reply = await underway(getData<unknown[]>('/client/orderLoan/queryOrderLoanSecondBuy', fields))
    if (!success(reply) || !page.visible) return
    if (!reply.data?.length) return showToast('订单中所有图书不支持买下')
    host.leaving?.(order, 'buyOut')
    await openPage('/pagesmy/pages/other/buyBooks', { orderId })
  }

  function clickOverduceBtn(time: number, row: number) {
    const loan = overdue.value!
    const { id: orderId } = loan
    const path = row === payRow.wechat ? '/client/orderLoan/renew' : '/client/orderLoan/renewByRemainingPay'
    host.leaving?.(loan, 'payOverdueDays')
    return payLoan({
      loan,
      key: `loanOverdueDays:${orderId}`,
      owes: isOverdue,
      row,
      prepayOnly: true,
      request: () => postPayment(path, { orderId, time, checkMaxDay: false }),
      sheet: overduceShow,
      paid: (tradeNo) =>
        openPage('/pagesmy/pages/other/paySuccessAddtime', {
          isOverduce: 1,
          from: host.place === 'slip' ? undefined : 'list',
          orderId,
          ...(tradeNo ? { tradeNo } : { payStatus: 1 }),
        }),
    })
  }

  return { overduceShow, overdue, overduceDay, buyBooksFunc, clickOverduceBtn }
}
