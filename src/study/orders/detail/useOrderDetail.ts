import { ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { readPayResult } from '@/foundation/pay/payments'
import { requireStudyLogin } from '@/foundation/request/studyLogin'
import { afterSalePageOf, listAfterSales, openAfterSale } from '@/orders/shared/latestAfterSale'
import { every, onLoad, onShow, onUnload, replacePage, usePage } from '@/runtime/pages'
import { isRefunding, type StudyAfterSale } from '../afterSaleRules'
import { readOrderDetail, type OrderDetail } from '../record/studyOrder'

export type LoadedOrder = OrderDetail & { afterSales: StudyAfterSale[] }

/** Loads the order of the page for its buyer or its seller, and again whenever the page shows. */
export function useOrderDetail() {
  const { query } = usePage()
  const { id: orderId = '' } = query
  const role = query.role || 'seller'
  const seller = role === 'seller'
  const afterSalePage = afterSalePageOf(seller)

  const detail = shallowRef<LoadedOrder>()
  const isKnown = !!orderId && (seller || role === 'buyer')
  const hasFailed = ref(false)
  /** The clock of all deadline texts. */
  const now = ref(Date.now())
  let refundStatusQueried = false
  let isClosed = false
  const newest = latest()

  /** An open after-sale takes the page's place. A covered page waits until it shows again. */
  async function handOver(afterSales: StudyAfterSale[]) {
    const afterSaleId = openAfterSale(afterSales)?.id
    return !!afterSaleId && replacePage(afterSalePage, { orderId, afterSaleId })
  }

  /** Resolves with the order once it is shown. */
  async function load(): Promise<LoadedOrder | undefined> {
    if (!isKnown || isClosed) return
    hasFailed.value = false
    const answers = await newest(
      Promise.all([readOrderDetail(orderId), listAfterSales<StudyAfterSale>(orderId, seller)]),
    )
    if (!answers || isClosed) return
    const [read, afterSales = []] = answers
    hasFailed.value = !read
    if (!read || (await handOver(afterSales))) return
    now.value = Date.now()
    detail.value = { ...read, afterSales }

    const refund = afterSales.filter((one) => isRefunding(one) && one.refundTradeNo).at(-1)
    if (refund && !refundStatusQueried) void followRefund(refund.refundTradeNo!)
    return detail.value
  }

  /** Asking about a refund makes the server look it up; the order then tells how it stands. */
  async function followRefund(tradeNo: string) {
    refundStatusQueried = true
    await readPayResult(tradeNo)
    await load()
  }

  onLoad(() => requireStudyLogin() && load())
  onShow(() => {
    now.value = Date.now()
    if (!detail.value || !requireStudyLogin()) return
    refundStatusQueried = false
    return load()
  })
  onUnload(() => (isClosed = true))
  every(60_000, () => (now.value = Date.now()))

  return { seller, afterSalePage, isKnown, detail, hasFailed, now, load, followRefund } as const
}

export type OrderPage = ReturnType<typeof useOrderDetail>
