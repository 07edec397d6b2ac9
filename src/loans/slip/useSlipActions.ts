import { ref } from 'vue'
import { phonelian } from '@/foundation/device/phoneServices'
import { post } from '@/foundation/request'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { openReturn, useLoanActions } from '../shared/actions/useLoanActions'
import { hasLeft, isCancelled, loanStatus, type LoanAction, type OrderLoan } from '../shared/orderLoan'
import { useDebts } from './useDebts'
import type { LoanSlip } from './useLoanSlip'

/** What the buttons of a loan slip do. */
export function useSlipActions({ detail, bookList, scData, load }: LoanSlip) {
  const actions = useLoanActions({ place: 'slip', reread: load, changed: load })
  const debts = useDebts(detail, actions.payLoan)
  const cancelDialog = ref(false)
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
