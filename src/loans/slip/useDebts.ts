import { computed, ref, type Ref } from 'vue'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { payOrder, payRow, postPayment } from '@/foundation/pay/payments'
import { openPage } from '@/runtime/pages'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { PayLoan } from '../shared/actions/useLoanPayment'

/** What can be owed after the returned books were checked: the sheet's type and the two pay calls. */
const debts = {
  payCompensation: {
    type: 'penaltyPayment',
    balance: 'paypenalty',
    wechat: '/client/orderLoan/penaltyPay',
  },
  payOverdue: {
    type: 'bujiaoPayment',
    balance: 'paybujiao',
    wechat: '/client/orderLoan/returnOrderOverduePay',
  },
} as const

type Debt = keyof typeof debts

/** Pays a compensation, or the days by which a return came too late. */
export function useDebts(order: Ref<OrderLoan | undefined>, payLoan: PayLoan) {
  const debtShow = ref(false)
  const debt = ref<Debt>('payCompensation')

  function openDebt(wanted: Debt) {
    debt.value = wanted
    debtShow.value = true
  }

  function payDebt(row: number) {
    const { id: orderId } = order.value!
    const wanted = debt.value
    const { balance, wechat } = debts[wanted]
    return payLoan({
      loan: order.value!,
      key: `${wanted}:${orderId}`,
      row,
      prepayOnly: true,
      owes: (read) => loanActions(read).includes(wanted),
      request: () =>
        row === payRow.wechat ? postPayment(wechat, { orderId }) : payOrder(balance, { orderId }),
      title: '支付中',
      sheet: debtShow,
      paid: (tradeNo) =>
        openPage('/pagesmy/pages/other/paySuccess', tradeNo ? { tradeNo } : { payStatus: 1 }),
    })
  }

  async function cancelPay() {
    if (await confirmCancel()) debtShow.value = false
  }

  return { debtShow, debt, debtType: computed(() => debts[debt.value].type), openDebt, payDebt, cancelPay }
}
