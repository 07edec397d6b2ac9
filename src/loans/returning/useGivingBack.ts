import { ref } from 'vue'
import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import { payOrder, runPayment, type PayOrderReply } from '@/foundation/pay/payments'
import { getData, post, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { confirmCancel } from '@/payment/confirmCancel'
import type { FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { backPage, replacePage, topPage, usePage } from '@/runtime/pages'
import type { OrderLoan } from '../shared/orderLoan'
import { useReturnPhoto } from './useReturnPhoto'
import type { ReturningBooks } from './useReturningBooks'

const byBalance = 0

/**
 * From the reader's word that the books are in their place to the return on record. Whatever fails on the way, what
 * has been done is kept, and the next tap goes on from there.
 */
export function useGivingBack(returning: ReturningBooks) {
  const { query, isShare, scData, returnOrderFetchType, isOverdue, overDetail, free, doorsFirst } = returning
  const page = usePage()
  const orderId = query.id ?? ''
  const photo = useReturnPhoto()
  const payShow = ref(false)

  const tell = (text: string) => showToast(text, { duration: 2000 })
  const needsPhoto = () => !isShare && returnOrderFetchType.value !== 2

  async function giveBack() {
    if (!free.value) return tell('请核销之后再进行还书')
    if (doorsFirst.value) return tell('请先点击开门')
    if (needsPhoto() && !photo.picture.value && !(await photo.take())) return
    await submit()
  }

  const submit = useAction(async () => {
    if (isShare) return userConfirmShareBookArrive()
    if (needsPhoto() && !(await photo.send())) return
    if (isOverdue.value && !isMembersOnly(scData.value)) payShow.value = true
    else await addByOrder()
  })

  const fields = () => ({
    orderId,
    returnCollectType: returning.returnCollectType.value,
    returnWarehouseCode: scData.value?.warehouseCode,
    returnUserPhotoImageId: photo.returnUserPhotoImageId.value,
  })

  async function addByOrder() {
    const reply = await post<PayOrderReply | null>('/client/orderLoan/addByOrder', fields())
    if (!success(reply)) return finishIfReturned()
    if (!reply.data?.prepay_id) return finish()
    // The deadline has passed while the reader was here.
    const fee = await post<FeeCalculateDetail | null>('/client/orderLoan/returnFeeCalculate', { orderId })
    overDetail.value = fee?.data ?? undefined
    payShow.value = isOverdue.value
  }

  /** The fee and the return are one request. */
  const payOverdue = useAction(async (row: number, shareBeanFlag: boolean) => {
    const given = { ...fields(), shareBeanFlag }
    const { outcome, tradeNo } = await runPayment(() =>
      row === byBalance
        ? payOrder('payyuqi', given)
        : post<PayOrderReply | null>('/client/orderLoan/addByOrder', given),
    )
    if (outcome === 'refused') return finishIfReturned()
    payShow.value = false
    if (topPage() !== page) return
    if (row === byBalance) await backPage()
    else if (!tradeNo) await finish()
    else if (!(await replacePage('/pagesmy/pages/other/paySuccess', { tradeNo }))) await finishIfReturned()
  })

  /** The answer to an earlier request may have been lost. */
  async function finishIfReturned() {
    const reply = await getData<OrderLoan>('/client/orderLoan/detail', { orderId }, 'wutip')
    if (success(reply) && Number(reply.data.orderType) === 2) await finish()
  }

  async function finish() {
    if (topPage() === page) await replacePage('/pagesmy/pages/deposit/returnFinish')
  }

  async function userConfirmShareBookArrive() {
    const { shareId } = query
    const sent = { shareId, bookPhotoImageId: '' }
    const reply = await getData('/client/bookShare/userConfirmShareBookArrive', sent)
    if (!success(reply)) return
    showToast(reply.resultDes ?? '')
    setStorage('detailsshua', 2)
    await new Promise((resolve) => setTimeout(resolve, 1000))
    if (topPage() === page) await backPage()
  }

  async function cancelPay() {
    if (await confirmCancel()) payShow.value = false
  }

  return { photo, payShow, giveBack, submitting: submit.busy, payOverdue, cancelPay }
}
