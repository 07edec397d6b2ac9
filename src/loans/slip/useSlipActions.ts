import { ref } from 'vue'
import { phonelian } from '@/foundation/device/phoneServices'
import { getData, post, success, type Reply } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { removeStorage, setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import { useBuyOut } from '../actions/useBuyOut'
import { useDebts } from '../actions/useDebts'
import { usePayOnce } from '../actions/usePayOnce'
import { useRenewal } from '../actions/useRenewal'
import { useUnpaidLoan } from '../actions/useUnpaidLoan'
import { takenThere, type LoanAction, type ReturnBookList } from '../shared/orderLoan'
import type { LoanSlip } from './useLoanSlip'

/** What the buttons of a loan slip do. */
export function useSlipActions({ detail, bookList, scData, load }: LoanSlip) {
  const payOnce = usePayOnce(load)
  const unpaid = useUnpaidLoan(detail, load, payOnce)
  const debts = useDebts(detail, payOnce)
  const buyOut = useBuyOut(detail, payOnce)
  const xujie = useRenewal(detail, payOnce)
  const cancelDialog = ref(false)

  /** Something that the server only has to be told. */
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
    const { id, amount, collectType, overdueFee, warehouseCode, vipType, addressId, addressCodes } =
      detail.value!
    const handOver: ReturnBookList = {
      amount,
      bookList: bookList.value,
      collectType,
      overdueFee,
      warehouseCode,
      vipType,
    }
    setStorage('returnBookList', handOver)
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
