import { ref, watch } from 'vue'
import { phonelian } from '@/foundation/device/phoneServices'
import { post } from '@/foundation/request'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { openReturn, useLoanActions } from '../shared/actions/useLoanActions'
import {
  hasLeft,
  isCancelled,
  loanActions,
  loanStatus,
  type LoanAction,
  type OrderLoan,
} from '../shared/orderLoan'
import { useDebts } from './useDebts'
import type { LoanSlip } from './useLoanSlip'

/** What the buttons of a loan slip do. */
export function useSlipActions({ detail, bookList, scData, load }: LoanSlip) {
  const actions = useLoanActions({ place: 'slip', reread: load, changed: load })
  const debts = useDebts(detail, actions.payLoan)
  const cancelDialog = ref(false)

  // What has lapsed or was settled on another phone takes its sheet along. Overdue days may have become more.
  watch(detail, (order) => {
    if (!order || !Number(order.status)) return
    const { overduceShow, overdue } = actions.buyOut
    const offered = loanActions(order)
    actions.unpaid.settlementPayShow.value &&= offered.includes('pay')
    debts.debtShow.value &&= offered.includes(debts.debt.value)
    overduceShow.value &&= offered.includes('buyOut') && Number(order.calculateOverdueDay) < 0
    if (overduceShow.value) overdue.value = order
  })

  const continueWithFound = recordStep({
    send: ({ id }: OrderLoan) => post(`/client/orderLoan/cancelSomeBook?orderId=${encodeURIComponent(id)}`),
    read: load,
    isDone: (order) => hasLeft(order, loanStatus.partlyFound) && !isCancelled(order),
    done: () => showToast('操作成功'),
  })

  const works: Record<LoanAction, (order: OrderLoan) => unknown> = {
    cancel: () => (cancelDialog.value = true),
    pay: actions.unpaid.settlementSubmit,
    buyOut: actions.buyOut.buyBooksFunc,
    renew: actions.xujie,
    giveBack: (order) => openReturn(order, bookList.value),
    payCompensation: () => debts.openDebt('payCompensation'),
    payOverdue: () => debts.openDebt('payOverdue'),
    rate: ({ id, returnWarehouseCode: warehouseCode }) =>
      openPage('/pageshome/pages/evaluation', { id, warehouseCode, orderType: 'borrow' }),
    take: ({ id, warehouseCode }) =>
      openPage('/pageshome/pages/other/takeTheBook', { type: 'borrow', id, warehouseCode }),
    confirmArrival: actions.yisonda,
    callPavilion: () => void phonelian(scData.value?.contactNumber),
    continueWithFound,
  }

  const act = useAction((action: LoanAction) => works[action](detail.value!))

  return { act, actions, debts, cancelDialog }
}
