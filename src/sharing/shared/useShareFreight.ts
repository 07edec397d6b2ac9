import { ref, shallowRef } from 'vue'
import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import type { Amount } from '@/foundation/money'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { payOrder, payRow, type PayOrderReply } from '@/foundation/pay/payments'
import { usePayment, type BillState } from '@/foundation/pay/usePayment'
import { getData, post, success, type Reply } from '@/foundation/request'
import type { Code } from '@/foundation/status/orderStates'
import { openPage, usePage } from '@/runtime/pages'

/** A courier share order whose parcel has been weighed. */
export interface WeighedShare {
  id: string
  transFee?: Amount
}

const [unpaid, cancelled] = [0, 11]

async function freightState(shareId: string): Promise<BillState | undefined> {
  const status = (await getData<{ status?: Code }>('/client/bookShare/detail', { shareId }))?.data?.status
  if (status == null || status === '') return undefined
  return Number(status) === unpaid ? 'due' : Number(status) === cancelled ? 'gone' : 'paid'
}

/**
 * Pays the freight of a share order. `quiet` leaves out the toast after the sheet was closed unpaid. The page places
 *
 *   <settlement-pay btn-type="share" :not-share-transfee="false" :visible="payOrderShow"
 *     :transfee="shareDetail?.transFee" @pay-trans-fee="payTransFee" @cancel-pay="cancelPay" />
 */
export function useShareFreight({ quiet = false } = {}) {
  const page = usePage()
  const { pay } = usePayment()
  const payOrderShow = ref(false)
  const shareDetail = shallowRef<WeighedShare>()
  /** WeChat's prepay record for `shareDetail`. */
  let payOrderDetail: Reply<PayOrderReply> | undefined

  /** The sheet opens only with the prepay record of this order, so that an earlier order's is never paid. */
  const openFreight = useAction(async (share: WeighedShare) => {
    payOrderShow.value = false
    payOrderDetail = undefined
    const reply = await underway(
      post<PayOrderReply>('/client/bookShare/bookShareDealPay', { shareId: share.id }),
    )
    if (!success(reply) || !page.visible) return
    payOrderDetail = reply
    shareDetail.value = share
    payOrderShow.value = true
  })

  function payTransFee(row: number) {
    const { id: shareId } = shareDetail.value!
    return pay({
      key: `shareFreight:${shareId}`,
      row,
      prepayOnly: true,
      // This path alone knows the balance as method 1.
      request: async () =>
        row === payRow.wechat ? payOrderDetail : payOrder('paybalance', { shareId, payMethod: 1 }),
      state: () => freightState(shareId),
      sheet: payOrderShow,
      paid: (tradeNo) =>
        openPage('/pagesmy/pages/other/paySuccess', tradeNo ? { tradeNo } : { payStatus: 1 }),
    })
  }

  async function cancelPay() {
    if (await confirmCancel({ quiet })) payOrderShow.value = false
  }

  return { payOrderShow, shareDetail, openFreight, payTransFee, cancelPay }
}
