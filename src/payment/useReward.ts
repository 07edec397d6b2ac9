import { onBeforeUnmount, ref } from 'vue'
import type { Amount } from '@/foundation/money'
import {
  payOrder,
  queryPayResult,
  resultPending,
  runPayment,
  type PayMethod,
} from '@/foundation/pay/payments'
import { postJson, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'

export interface OrderReward {
  orderId?: string
  id?: string
}

/** A tip from its amount to the thanks. `paid` runs once it has arrived. */
export function useReward(content: () => { rewardContentId: string; orderType: string }, paid: () => void) {
  const settlementPayShow = ref(false)
  const feeCalculateDetail = ref<{ totalPay: Amount }>({ totalPay: 0 })
  let orderDetail: OrderReward = {}
  let onPage = true
  onBeforeUnmount(() => (onPage = false))

  const add = useAction(async (rewardFee: number) => {
    const reply = await postJson<OrderReward>('/client/orderReward/add', { ...content(), rewardFee })
    if (!success(reply) || !reply.data.orderId || !(rewardFee > 0)) return
    orderDetail = reply.data
    feeCalculateDetail.value = { totalPay: rewardFee }
    settlementPayShow.value = true
  })

  function thank() {
    showToast('打赏成功!', { icon: 'success', duration: 1000, mask: true })
    paid()
  }

  const pay = useAction(async (row: number) => {
    const payMethod = (2 - row) as PayMethod
    const { outcome, tradeNo = '' } = await runPayment(() =>
      payOrder('payremainingReward', { ...orderDetail, payMethod }),
    )
    if (outcome === 'refused' || outcome === 'cancelled') return
    settlementPayShow.value = false
    if (outcome === 'settled') return thank()
    showLoading('查询结果中')
    const result = await queryPayResult(tradeNo, () => onPage)
    hideLoading()
    if (result === 'SUCCESS') thank()
    else if (onPage) showToast(result === 'FAIL' ? '打赏失败!' : resultPending)
  })

  return { settlementPayShow, feeCalculateDetail, add, pay }
}
