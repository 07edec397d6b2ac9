import { computed, ref, shallowRef } from 'vue'
import { useLostOrder, type Found, type MadeOrder } from '@/basket/shared/lostOrder'
import { useAction } from '@/foundation/async/useAction'
import { confirmCancel } from '@/foundation/pay/confirmCancel'
import { writePaidOrder } from '@/foundation/pay/paidOrder'
import { payOrder, payRow } from '@/foundation/pay/payments'
import { usePayment, type Bill } from '@/foundation/pay/usePayment'
import { isRefused, needsLogin, postJson } from '@/foundation/request'
import { positive } from '@/payment/feeCalculateDetail'
import { setStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { topPage, usePage } from '@/runtime/pages'
import type { OrderKind } from './orderKinds'
import type { PurchaseFee } from './purchaseFee'

/** How a checkout ends; "closed": the reader has closed the pay sheet. */
export type Ending = { how: 'paid'; tradeNo?: string } | { how: 'unpaid' | 'closed'; tradeNo?: undefined }

export interface Ordering {
  kind: OrderKind
  orderBody: () => object
  /** How many orders the checkout makes at once; by default one. */
  orderNum?: () => number
  /** Looks for the order of a request whose answer was lost. */
  findLostOrder: (fee: PurchaseFee) => Promise<Found>
  ordered?: () => void
  refused?: () => unknown
  openResult: (ending: Ending) => unknown
}

interface Checks {
  obstacle: () => string | false | undefined
  /** The price of what is chosen now; nothing when there is none. */
  price: () => Promise<PurchaseFee | undefined>
}

/** From "支付" to the pay result. A checkout makes one order only: once that exists, it is paid or left unpaid. */
export function usePurchaseOrder(terms: Ordering & Checks) {
  const { kind, openResult } = terms
  const page = usePage()
  const payment = usePayment()
  const settlementPayShow = ref(false)
  const orderDetail = shallowRef<MadeOrder>()
  let fee: PurchaseFee = {}
  /** The body of an order request whose answer was lost. */
  let lostBody: string | undefined

  const { afterLoss, maySendAgain } = useLostOrder({
    find: () => terms.findLostOrder(fee),
    resume(order) {
      keep(order)
      settlementPayShow.value = true
    },
    list: kind.list,
  })

  const submit = useAction(async () => {
    if (orderDetail.value) return payMade()
    const obstacle = terms.obstacle()
    if (obstacle) return showToast(obstacle, { duration: 2000 })
    const price = await terms.price()
    if (!price || topPage() !== page) return
    fee = price
    const body = terms.orderBody()
    if (lostBody === JSON.stringify(body) && !(await maySendAgain())) return
    setStorage('allNum', 1)
    await clickPayBtn(body)
  })

  async function clickPayBtn(body: object) {
    const reply = await postJson<{ orderId?: string }>(kind.addPath, body)
    if (needsLogin(reply)) return
    if (isRefused(reply)) return void terms.refused?.()
    // An empty id says that no order was made.
    if (reply.data?.orderId === '')
      return showToast(reply.resultDes || '订单未提交成功，请重试', { duration: 2000 })
    if (reply.data?.orderId) {
      keep({ orderId: reply.data.orderId, orderNum: terms.orderNum?.() ?? 1 })
      return payMade()
    }
    // Without an answer, or without the id in it, the order may exist all the same.
    lostBody = JSON.stringify(body)
    await afterLoss()
  }

  function keep(order: MadeOrder) {
    orderDetail.value = order
    writePaidOrder(order.orderId, order.orderNum)
    terms.ordered?.()
  }

  /** Opens the pay sheet, or settles at once what costs nothing. */
  async function payMade() {
    if (positive(fee.totalPay)) settlementPayShow.value = true
    else await clickbtn(payRow.balance, () => openResult({ how: 'unpaid' }))
  }

  const billOf = (order: MadeOrder): Bill => ({
    ...kind.bill(order),
    sheet: settlementPayShow,
    paid: (tradeNo) => openResult({ how: 'paid', tradeNo }),
    cancelled: () => openResult({ how: 'unpaid' }),
  })

  async function clickbtn(row: number, notFree?: () => unknown) {
    const order = orderDetail.value!
    await payment.pay({
      ...billOf(order),
      row,
      notFree,
      request: ({ payMethod }) => payOrder(kind.pay, { ...order, payMethod }),
    })
  }

  async function cancelPay() {
    if (payment.paying.value || !(await confirmCancel({ quiet: true }))) return
    settlementPayShow.value = false
    await openResult({ how: 'closed' })
  }

  return {
    settlementPayShow,
    submitting: submit.busy,
    /** The choices can't be changed any more. */
    locked: computed(() => submit.busy.value || !!orderDetail.value),
    submit,
    clickbtn,
    cancelPay,
  }
}
