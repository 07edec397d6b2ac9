import { ref } from 'vue'
import { phonelian } from '@/foundation/device/phoneServices'
import { getData, post, success, type Reply } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { removeStorage, setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { useBuyOut } from '../actions/useBuyOut'
import { useDebts } from '../actions/useDebts'
import { useLoanPayment } from '../actions/useLoanPayment'
import { useRenewal } from '../actions/useRenewal'
import { useUnpaidLoan } from '../actions/useUnpaidLoan'
import { returnBookList, takenThere, type LoanAction } from '../shared/orderLoan'
import type { LoanSlip } from './useLoanSlip'

/** What the buttons of a loan slip do. */
export function useSlipActions({ detail, bookList, scData, load }: LoanSlip) {
  const payLoan = useLoanPayment(load)
  const unpaid = useUnpaidLoan(detail, load, payLoan)
  const debts = useDebts(detail, payLoan)
  const buyOut = useBuyOut(detail, payLoan)
  const xujie = useRenewal(detail, payLoan)
  const cancelDialog = ref(false)

  /** Sends a request, confirms its success and reloads the slip. */
  const tell = useAction(async (request: () => Promise<Reply | undefined>) => {
    if (!success(await request())) return
    showToast('操作成功')
    await load()
  })

  async function yisonda() {
    const arrived = await showModal({
      title: '还书确认',
      content: '请确保借阅图书已送至还书地点。',
      cancelText: '未送达',
      confirmText: '已送达',
    })
    const { id: orderId } = detail.value!
    if (arrived) await tell(() => getData('/client/orderLoan/userConfirmOrderBookArrive', { orderId }))
  }

  function returnBook() {
    const { id, addressId, addressCodes } = detail.value!
    setStorage('returnBookList', returnBookList(detail.value!, bookList.value))
    if (!takenThere(detail.value!))
      return openPage('/pagesmy/pages/other/returnBooks', {
        id,
        addressId,
        addressCodes: addressCodes?.slice(0, 2),
      })
    removeStorage('address')
    removeStorage('warseAddress')
    return openPage('/pagesmy/pages/deposit/returnBookzison', { from: 'jieyue', id, addressId, orderType: 2 })
  }

  const works: Record<LoanAction, () => unknown> = {
    cancel: () => (cancelDialog.value = true),
    pay: unpaid.settlementSubmit,
    buyOut: buyOut.buyBooksFunc,
    renew: xujie,
    giveBack: returnBook,
    payCompensation: () => debts.openDebt('payCompensation'),
    payOverdue: () => debts.openDebt('payOverdue'),
    rate() {
      const { id, returnWarehouseCode: warehouseCode } = detail.value!
      return openPage('/pageshome/pages/evaluation', { id, warehouseCode, orderType: 'borrow' })
    },
    take() {
      const { id, warehouseCode } = detail.value!
      return openPage('/pageshome/pages/other/takeTheBook', { type: 'borrow', id, warehouseCode })
    },
    confirmArrival: yisonda,
    callPavilion: () => phonelian(scData.value?.contactNumber),
    continueWithFound: () =>
      tell(() => post(`/client/orderLoan/cancelSomeBook?orderId=${encodeURIComponent(detail.value!.id)}`)),
  }

  return { act: (action: LoanAction) => works[action](), unpaid, debts, buyOut, cancelDialog }
}
