import { computed, ref, shallowReactive, shallowRef } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useAction } from '@/foundation/async/useAction'
import { payRow } from '@/foundation/pay/payments'
import { isNewSum } from '@/foundation/pay/newSum'
import { usePayment } from '@/foundation/pay/usePayment'
import { postJson, success } from '@/foundation/request'
import { payStudyOrder, studyBillState } from '@/orders/shared/useStudyPayment'
import { showToast } from '@/runtime/overlays'
import { relaunchPage, replacePage } from '@/runtime/pages'
import { orderPath, type StudyOrder } from '../record/studyOrder'
import type { Mode } from './checkoutProduct'

/** One for the whole app: whoever left the checkout after a lost answer may order the same in another. */
const send = createdOnce((order: object) =>
  postJson<(StudyOrder | null)[]>(`${orderPath}/create`, order, 'organizeNo'),
)

interface Host {
  payload: () => object
  /** What the page shows, also for the result page. From the creation on that is what the orders themselves cost. */
  shown: () => { mode: Mode; price: string }
  /** Asks for the price as it is now; true when the page has shown it already. */
  isPriceSeen: () => Promise<boolean>
}

/** Makes the orders once and pays them one after another. Once they exist, every way out leads to them. */
export function useOrdering({ payload, shown, isPriceSeen }: Host) {
  const { pay } = usePayment()
  const paymentVisible = ref(false)
  const payType = ref<'balance' | 'wechat'>('balance')
  const orders = shallowRef<StudyOrder[]>([])
  const orderIds = computed(() => orders.value.map(({ id }) => String(id)))
  /** The ids of the paid orders, with the trade number where WeChat took the money. */
  const paid = shallowReactive(new Map<string, string | undefined>())

  async function create() {
    const reply = await send(payload())
    if (!success(reply)) return
    const created = Array.isArray(reply.data) ? reply.data : []
    orders.value = created.flatMap((order) => (order?.id ? order : []))
    if (!orderIds.value.length) showToast('订单创建失败')
  }

  function goPendingOrders() {
    const [id, another] = orderIds.value
    paymentVisible.value = false
    if (another) return relaunchPage('/pagesmy/pages/other/attention', { tab: 'pay' })
    if (id)
      return relaunchPage('/pagesstudy/pages/orderDetail', {
        role: 'buyer',
        status: 'pay',
        from: 'checkout',
        id,
      })
  }

  function payOrder(id: string) {
    const byBalance = payType.value === 'balance'
    return pay({
      key: `studyOrder:${id}`,
      row: byBalance ? payRow.balance : payRow.wechat,
      prepayOnly: true,
      request: () => payStudyOrder(id, byBalance),
      state: () => studyBillState(id),
      paid: (tradeNo) => paid.set(id, tradeNo),
      cancelled: goPendingOrders,
    })
  }

  const confirmPayment = useAction(async () => {
    if (!orderIds.value.length) {
      if (!(await isPriceSeen())) return
      const { price } = shown()
      await create()
      if (!orderIds.value.length || isNewSum(price, shown().price)) return
    }
    for (const id of orderIds.value) {
      if (!paid.has(id)) await payOrder(id)
      if (!paid.has(id)) return
    }
    paymentVisible.value = false
    await replacePage('/pagesstudy/pages/payResult', {
      ...shown(),
      payType: payType.value,
      orderIds: orderIds.value.join(','),
      tradeNos: [...new Set(paid.values())].filter(Boolean).join(',') || undefined,
    })
  })
  const submitting = confirmPayment.busy

  /** True once the checkout can't be changed any more. */
  const isOrdered = () => submitting.value || orderIds.value.length > 0

  const closePayment = () => void (submitting.value || goPendingOrders())

  return { orders, paymentVisible, payType, paid, submitting, isOrdered, confirmPayment, closePayment }
}
