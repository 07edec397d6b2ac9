import { computed, ref, type Ref } from 'vue'
import { payOrder, type PayOrderReply } from '@/foundation/pay/payments'
import { post } from '@/foundation/request'
import { openPage } from '@/runtime/pages'
import { loanActions, type OrderLoan } from '../shared/orderLoan'
import type { usePayOnce } from './usePayOnce'

/** What the check of returned books can leave to pay, as the sheet calls it and as it is paid. */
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
export function useDebts(order: Ref<OrderLoan | undefined>, payOnce: ReturnType<typeof usePayOnce>) {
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
    return payOnce({
      owes: (read) => loanActions(read).includes(wanted),
      request: () => (row ? post<PayOrderReply | null>(wechat, { orderId }) : payOrder(balance, { orderId })),
      title: '支付中',
      sheet: debtShow,
      paid: (tradeNo) =>
        openPage('/pagesmy/pages/other/paySuccess', tradeNo ? { tradeNo } : { payStatus: 1 }),
    })
  }

  return { debtShow, debtType: computed(() => debts[debt.value].type), openDebt, payDebt }
}
