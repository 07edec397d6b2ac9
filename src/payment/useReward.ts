import { ref } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { fixed, type Amount } from '@/foundation/money'
import { payOrder } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { postJson, success } from '@/foundation/request'
import { showToast } from '@/runtime/overlays'

interface OrderReward {
  orderId?: string
}

/** Creates a tip order and pays it. `paid` runs once the tip has arrived. */
export function useReward(content: () => { rewardContentId: string; orderType: string }, paid: () => void) {
  const settlementPayShow = ref(false)
  const feeCalculateDetail = ref<{ totalPay: Amount }>({ totalPay: 0 })
  const payment = usePayment()
  let orderId = ''

  const add = useAction(async (rewardFee: number) => {
    const reply = await postJson<OrderReward>('/client/orderReward/add', { ...content(), rewardFee })
    if (!success(reply) || !reply.data?.orderId || !(rewardFee > 0)) return
    orderId = reply.data.orderId
    feeCalculateDetail.value = { totalPay: rewardFee }
    settlementPayShow.value = true
  })

  // No request reads a tip order, so a lost answer ends as unknown, and the next tip asks first.
  const pay = (row: number) =>
    payment.pay({
      key: `reward:${orderId}`,
      purchase: `打赏 ¥${fixed(feeCalculateDetail.value.totalPay)}`,
      // Not "余额明细" alone, the place of recharges: an unseen one would be asked about before a tip.
      place: '余额明细的“打赏”',
      row,
      request: ({ payMethod }) => payOrder('payremainingReward', { orderId, payMethod }),
      sheet: settlementPayShow,
      keepSheet: true,
      waitForResult: true,
      paid() {
        showToast('打赏成功!', { icon: 'success', duration: 1000, mask: true })
        paid()
      },
      failed: () => showToast('打赏失败!'),
    })

  return { settlementPayShow, feeCalculateDetail, add, pay }
}
