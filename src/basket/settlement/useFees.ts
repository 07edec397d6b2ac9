import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, post, postJson, success, type Reply, type Rows } from '@/foundation/request'
import { positive, withoutBeans, type FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { orderLoanItems, withFees } from './checkout'
import { termsOf, type Checkout } from './useCheckout'

type Priced = Reply<FeeCalculateDetail> | undefined

/**
 * Prices the checkout after each choice. The old figures stay until the new ones arrive; stale responses are dropped.
 */
export function useFees(checkout: Checkout) {
  const newest = latest()
  const newestCount = latest()
  const asking = ref(false)
  /** The request has taken long enough to show a spinner. */
  const slow = ref(false)
  /** The last request brought no price; `refusal` is the server's reason. */
  const failed = ref(false)
  const refusal = ref('')
  const quancount = ref({ readCouponCount: 0, transportCouponCount: 0 })
  const cardtotal = ref(0)
  let running: Promise<unknown> = Promise.resolve()

  const shareBeanFlag = () => checkout.deductShareBeanUseMode === 'max'

  /** An existing order has its own price. After a change of terms it is left unpaid, and lapses by itself. */
  async function ask(): Promise<Priced> {
    if (checkout.order && checkout.order.terms !== termsOf(checkout)) checkout.order = undefined
    if (checkout.order) {
      const { orderId } = checkout.order
      return post('/client/orderLoan/feeCalculateByOrder', { orderId, shareBeanFlag: shareBeanFlag() }, true)
    }
    return postJson('/client/orderLoan/addFeeCalculate', {
      addressId: '',
      cardIds: checkout.selectka,
      collectType: '1',
      couponId: checkout.selectquan?.couponId ?? '',
      depositPayMethod: '2',
      shareBeanFlag: shareBeanFlag(),
      mobile: '',
      orderLoanItems: orderLoanItems(checkout.groups),
      payMethod: '1',
      time: checkout.day,
      transportCouponId: '',
    })
  }

  /** False when there is no price for what was chosen, nothing when the choice has changed since. */
  async function price(): Promise<boolean | undefined> {
    asking.value = true
    const timer = setTimeout(() => (slow.value = asking.value), 500)
    const answer = await newest(ask().then((reply) => ({ reply })))
    clearTimeout(timer)
    if (!answer) return undefined
    asking.value = slow.value = false
    const { reply } = answer
    if (success(reply) && reply.data) {
      failed.value = false
      take(reply.data)
      return true
    }
    const refused = !!reply && !success(reply)
    if (refused && checkout.order) {
      // The order has probably lapsed: the next submission makes a new one.
      checkout.order = undefined
      return price()
    }
    if (refused && (checkout.selectquan || checkout.selectka)) {
      // A coupon chosen for another price may not fit this one; the refusal has been shown.
      checkout.dropVouchers()
      return price()
    }
    failed.value = true
    refusal.value = (refused && reply.resultDes) || ''
    return false
  }

  function take(data: FeeCalculateDetail) {
    const { feeCalculateDetail: old, order } = checkout
    const [first] = data.loanOrderFees ?? []
    checkout.feeCalculateDetail = {
      ...(order && { ...withoutBeans(old), orderId: order.orderId }),
      ...data,
      couponDeduction: positive(data.couponDeduction),
      ...(first && { vipType: first.vipType, transFeeReduceRuleType: first.transFeeReduceRuleType }),
    }
    checkout.groups = withFees(checkout.groups, data)
    checkout.write()
    if (!order) void countVouchers()
  }

  async function countVouchers() {
    const counts = '/client/coupon/borrowListAvailableCouponCount'
    const cards = { pageNum: 1, pageSize: 1, pageFlag: true, queryType: 1 }
    const answers = await newestCount(
      Promise.all([
        postJson<typeof quancount.value>(counts, checkout.feeCalculateDetail),
        getData<Rows<object>>('/client/card/query', cards),
      ]),
    )
    const [coupons, found] = answers ?? []
    if (success(coupons))
      quancount.value = {
        readCouponCount: positive(coupons.data?.readCouponCount),
        transportCouponCount: positive(coupons.data?.transportCouponCount),
      }
    if (success(found)) cardtotal.value = positive(found.data?.total)
  }

  const getFeeCalculate = () => {
    const own = price()
    running = own
    return own
  }

  /** Waits for the price of what is chosen now; false when there is none. */
  async function settled() {
    for (let last; last !== running;) {
      last = running
      await last
    }
    return !failed.value && !!checkout.feeCalculateDetail
  }

  return { asking, slow, failed, refusal, quancount, cardtotal, getFeeCalculate, settled }
}
