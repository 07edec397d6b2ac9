import { computed, ref, shallowRef } from 'vue'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { goBack } from '@/foundation/navigation/back'
import { fixed } from '@/foundation/money'
import { payOrder } from '@/foundation/pay/payments'
import { usePayment } from '@/foundation/pay/usePayment'
import { postJson, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import type { FixedFee } from '@/payment/fixedFee'
import { showToast } from '@/runtime/overlays'
import { replacePage, topPage, usePage } from '@/runtime/pages'
import type { VipOffer } from './useVipOffer'
import { durationName, typeName } from './vipInfo'

/** Orders the chosen plan and pays for it. */
export function useVipOrder({
  scene,
  upgrade,
  renewal,
  vipType,
  plan,
  code,
  priceOf,
  isPriceSeen,
}: VipOffer) {
  const page = usePage()
  const { pay, paying } = usePayment()
  const showPay = ref(false)
  const order = shallowRef<FixedFee & { orderId: string; vipId: string; name: string }>()
  /** The order may have been paid: it is offered again, so that the server can refuse a second payment. */
  let inDoubt = false

  async function finish() {
    inDoubt = false
    showToast('购买成功')
    await wait(500)
    if (topPage() !== page) return
    if (renewal.value && !scene) await goBack()
    else await replacePage('/pagesmy/pages/setUp/memberMyVip', { scene })
  }

  const buy = useAction(async () => {
    const chosen = plan.value
    if (paying.value) return
    if (!chosen) return upgrade && showToast('暂无可升级的会员')
    const vipId = chosen.id
    if (!inDoubt || order.value?.vipId !== vipId) {
      if (!(await isPriceSeen())) return
      const fee = { title: durationName(chosen), couponGroupFee: priceOf(chosen) }
      const reply = await postJson<{ needPay?: string; orderId?: string }>(
        upgrade ? '/client/orderVip/upgradeAdd' : '/client/orderVip/add',
        upgrade ? { vipId } : { vipId, inviterUserId: store.inviterUserId, ...code.value },
      )
      if (!success(reply)) return
      const { needPay, orderId } = reply.data ?? {}
      if (needPay === 'N') return finish()
      if (needPay !== 'Y' || !orderId) return
      const name = `${typeName(vipType.value)}${fee.title} ¥${fixed(fee.couponGroupFee)}`
      order.value = { ...fee, orderId, vipId, name }
      inDoubt = false
    }
    showPay.value = true
  })

  function confirm(row: number) {
    const { orderId, name } = order.value!
    return pay({
      key: `membership:${orderId}`,
      purchase: name,
      place: '开通记录',
      row,
      sheet: showPay,
      request: ({ payMethod }) => payOrder('paymemberVip', { orderId, payMethod }),
      waitForResult: true,
      pollsOn: true,
      paid: finish,
      failed: () => showToast('购买失败'),
      refused: () => (inDoubt = false),
      unknown: () => (inDoubt = true),
    })
  }

  return { order, showPay, buy, confirm, busy: computed(() => buy.busy.value || paying.value) }
}
