import { computed, ref } from 'vue'
import { createdOnce } from '@/foundation/async/createdOnce'
import { useAction } from '@/foundation/async/useAction'
import { wait } from '@/foundation/async/wait'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { isMobile } from '@/foundation/place/addressRules'
import { needsLogin, postJson, success } from '@/foundation/request'
import { hideLoading, showLoading, showToast } from '@/runtime/overlays'
import { replacePage, topPage, usePage } from '@/runtime/pages'
import type { PayFigures } from '../orders/payFigures'
import { useOrderPayment } from '../orders/useOrderPayment'
import { orderAddress, type Deduct } from '../shared/orderProduct'
import { crossWarehouse, type Checkout } from './useCheckout'

type Id = string | number | null
type AddReply = Id | { orderId?: Id; id?: Id; orderNo?: Id }

const orderIdIn = (data: AddReply) =>
  String((data && typeof data === 'object' ? data.orderId || data.id || data.orderNo : data) || '')

/** One for the whole app: whoever left the checkout after a lost answer may order the same in another. */
const add = createdOnce((body: ReturnType<Checkout['orderBody']>) => {
  showLoading('提交订单')
  return postJson<AddReply>('/client/orderProduct/add', body)
})

/** Makes the order as the pay sheet opens. From then on every way leads off the page, so it is made only once. */
export function usePlaceOrder(checkout: Checkout) {
  const { delivery, phone, deduct, price, totals, ordered } = checkout
  const page = usePage()
  const orderAddPending = ref(false)
  let orderId = ''

  const figures = computed((): PayFigures => ({
    totalPay: totals.value.payTotal,
    productAmount: totals.value.productAmount,
    pointsDiscountAmount: totals.value.deductYuan,
    actualPoints: totals.value.applied,
    // The freight alone must not make an order of cash goods look like one that needs points.
    totalPoints: totals.value.hasPointsLines ? totals.value.required : 0,
    maxDeductYuan: totals.value.maxDeductYuan,
    pointsParts: totals.value.pointsParts,
    userPoints: price.balance,
    showPointsPay: totals.value.hasPointsLines,
    canUsePoints: !totals.value.blocked,
    pointsDeduct: deduct.value,
  }))

  const goPendingPayPage = (unclear?: 1) =>
    topPage() === page &&
    replacePage('/pagesPoints/spendPoints/submitOrderResultTemp', {
      orderId,
      deliveryMode: delivery.value,
      unclear,
    })

  const openOrder = () => replacePage(orderAddress(delivery.value, orderId))

  async function goPaySuccessPage() {
    showToast('支付成功')
    await wait(400)
    if (topPage() !== page) return
    const deliveryMode = delivery.value
    if (deliveryMode === 'virtual') await replacePage('/pagesPoints/spendPoints/virtualOrdering', { orderId })
    else await replacePage('/pagesPoints/spendPoints/submitOrderResult', { deliveryMode, orderId })
  }

  const payment = useOrderPayment({
    orderId: () => orderId,
    deduct,
    figures: () => figures.value,
    failText: '计算失败',
    apply(fee) {
      const given = Object.entries(fee).filter(([, figure]) => figure !== undefined)
      checkout.applyFee({ ...fee, ...price.fee, freight: price.freight, ...Object.fromEntries(given) })
    },
    outcomes: {
      paid: goPaySuccessPage,
      cancelled: () => goPendingPayPage(),
      // It may have lapsed, which its own page tells.
      refused: openOrder,
      failed: () => goPendingPayPage(),
      unknown: () => goPendingPayPage(1),
    },
  })
  const { settlementPayShow } = payment

  async function submitAddOrder() {
    const body = checkout.orderBody()
    ordered.value = orderAddPending.value = settlementPayShow.value = true
    const reply = await add(body)
    hideLoading()
    orderAddPending.value = false
    const made = success(reply) ? reply.data : undefined
    orderId = orderIdIn(made ?? null)
    if (!orderId) {
      deduct.value = body.isPointsExchange
      ordered.value = settlementPayShow.value = false
      // Nothing was sent, or the login has opened.
      if (!reply || needsLogin(reply)) return
      const reason = success(reply) ? undefined : reply.resultDes
      return showToast(made ? '订单创建成功，但未获取订单号' : reason || '下单失败', { duration: 2000 })
    }
    if (!settlementPayShow.value) return goPendingPayPage()
    payment.madeWith(body.isPointsExchange)
    await payment.recalculate()
  }

  function fault() {
    if (checkout.isCrossWarehouse.value) return crossWarehouse
    if (delivery.value === 'express') return checkout.userAddress.value?.id ? undefined : '请添加地址'
    if (!phone.value) return '请输入联系电话'
    if (!isMobile(phone.value)) return '请输入正确的联系电话'
  }

  const onConfirm = useAction(async () => {
    if (payment.busy.value || settlementPayShow.value) return
    if (orderId) return goPendingPayPage()
    await checkout.priced()
    const refusal = fault()
    if (refusal) showToast(refusal)
    else if (!checkout.priceFailed.value && topPage() === page) await submitAddOrder()
  })

  function onPayModalPointsDeductChange(choice: Deduct) {
    checkout.hasChosen.value = true
    if (orderId) return payment.changeDeduct(choice)
    deduct.value = choice
  }

  async function cancelPay() {
    if (!(await confirmCancel({ quiet: true }))) return
    settlementPayShow.value = false
    if (orderId) await goPendingPayPage()
    else showToast(orderAddPending.value ? '订单创建中，请稍候' : '订单信息异常')
  }

  const sheet = computed(() => ({
    ...payment.sheet.value,
    figures: figures.value,
    asking: orderAddPending.value || payment.asking.value,
    confirmOnClose: true,
    onPointsDeductChange: onPayModalPointsDeductChange,
    onCancel: cancelPay,
  }))

  return { sheet, onConfirm }
}
