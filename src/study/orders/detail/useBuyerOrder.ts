import { computed, ref, watch } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { useAction } from '@/foundation/async/useAction'
import { encodeFields, postJson } from '@/foundation/request'
import { currentAfterSale } from '@/orders/shared/latestAfterSale'
import { bookstoreIdOf, evaluateIdOf, isStudyOrderIn, keyOfCode, modeOf } from '@/orders/shared/studyOrder'
import { useStudyPayment } from '@/orders/shared/useStudyPayment'
import { showModal, showToast } from '@/runtime/overlays'
import { every, openPage, replacePage, usePage } from '@/runtime/pages'
import { afterSaleState, isReturn, isReturnBy } from '../afterSaleRules'
import { isAfterSaleOpen, orderPath, payAmountOf } from '../record/studyOrder'
import { buyerButtons, buyerKey, paySeconds, type BuyerButton } from './buyerView'
import { contactAbout } from '../common/orderLinks'
import type { LoadedOrder, OrderPage } from './useOrderDetail'

/** The buyer's state of an order, and its actions. */
export function useBuyerOrder(detail: () => LoadedOrder, { now, load }: OrderPage) {
  const { query } = usePage()
  const order = computed(() => detail().order)
  const orderId = order.value.id

  /** When the countdown ran out; the server closes the order a little later. */
  const lapsedAt = ref(0)
  watch(detail, () => (lapsedAt.value = 0))
  const key = computed(() => (lapsedAt.value ? 'closed' : buyerKey(detail())))

  const store = computed(() => detail().bookstore.bookstoreName || order.value.bookstoreName || '个人书房')
  const bookstoreId = computed(
    () =>
      bookstoreIdOf(order.value) || detail().bookstore.id || query.bookstoreId || query.bookstore_id || '',
  )
  const evaluateId = computed(
    () => evaluateIdOf(order.value) || evaluateIdOf(detail()) || evaluateIdOf(query),
  )

  const payment = useStudyPayment((byBalance, tradeNos) =>
    replacePage('/pagesstudy/pages/payResult', {
      mode: modeOf(order.value),
      price: payAmountOf(order.value),
      payType: byBalance ? 'balance' : 'wechat',
      orderId,
      tradeNos,
    }),
  )
  const cancelling = ref<string>()

  every(1000, () => {
    if (key.value !== 'pay') return
    now.value = Date.now()
    if (paySeconds(order.value, now.value) !== 0) return
    lapsedAt.value = now.value
    payment.close()
  })

  function contact() {
    const peerUserId = order.value.sellerUserId
    return contactAbout(order.value, { role: 'buyer', peerUserId, peer: store.value, status: key.value })
  }

  function openAfterSale(afterSaleId?: string | null) {
    const afterSale = currentAfterSale(detail().afterSales) ?? {}
    return openPage('/pagesstudy/pages/refundApply', {
      orderId,
      afterSaleId: afterSaleId || undefined,
      source: key.value === 'done' ? 'done' : undefined,
      ...(key.value === 'refund' && {
        status: afterSaleState(afterSale),
        flow: isReturn(afterSale) ? 'completed' : undefined,
        way: isReturnBy(afterSale, 'dropoff') ? 'dropoff' : 'express',
      }),
    })
  }
  const openProgress = () => openAfterSale(currentAfterSale(detail().afterSales)?.id)

  function applyForRefund() {
    now.value = Date.now()
    return isAfterSaleOpen(order.value) ? openAfterSale() : showToast('当前订单已不在售后有效期内')
  }

  const confirmReceipt = recordStep({
    send: () => postJson(`${orderPath}/receive?${encodeFields({ orderId })}`, {}, 'organizeNo'),
    read: load,
    isDone: (read) => keyOfCode(read.order.status) === 'done',
    isFinal: true,
    done: () => showToast('确认成功', { icon: 'success' }),
  })
  const receive = useAction(
    async () =>
      (await showModal({ title: '确认收货', content: '请确认已收到商品' })) && (await confirmReceipt()),
  )

  const acts: Record<BuyerButton, () => unknown> = {
    联系卖家: contact,
    取消订单: () => (cancelling.value = orderId),
    立即支付: () =>
      payment.open({
        id: orderId,
        paidAmount: payAmountOf(order.value),
        productAmount: order.value.productAmount ?? 0,
      }),
    '退款/售后': applyForRefund,
    查看售后进度: openProgress,
    确认收货: receive,
    去评价: () => openPage('/pagesstudy/pages/orderReview', { id: orderId }),
    查看评价: () =>
      openPage('/pagesstudy/pages/rating', { bookstoreId: bookstoreId.value, evaluateId: evaluateId.value }),
  }

  const actions = computed(() => {
    const isReviewed = !!evaluateId.value || isStudyOrderIn(order.value, 'reviewed')
    const buttons = buyerButtons(key.value, order.value, isReviewed, now.value)
    return buttons.map((button) => ({ ...button, act: acts[button.name] }))
  })

  const openStudy = () =>
    openPage('/pageshome/pages/other/persionCenter', {
      bookstoreId: bookstoreId.value,
      userId: order.value.sellerUserId ?? '',
    })

  return { order, key, store, payment, cancelling, actions, contact, openProgress, openStudy }
}
