import { ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, post, postJson, success, type Reply, type Rows } from '@/foundation/request'
import { positive, type FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { orderLoanItems, withFees } from './checkout'
import { cancelMade } from './madeOrder'
import { termsOf, type Checkout } from './useCheckout'

type Priced = Reply<FeeCalculateDetail | null> | undefined

/**
 * What the checkout costs, asked anew after each choice. The figures on the screen stay until the new ones are there,
 * and an answer that has been overtaken changes nothing.
 */
export function useFees(checkout: Checkout) {
  const newest = latest()
  const newestCount = latest()
  const asking = ref(false)
  /** Asking takes so long that the reader is told. */
  const slow = ref(false)
  /** The last question brought no price, and why. */
  const failed = ref(false)
  const refusal = ref('')
  const quancount = ref({ readCouponCount: 0, transportCouponCount: 0 })
  const cardtotal = ref(0)
  let running: Promise<unknown> = Promise.resolve()
  let given: Promise<unknown> = Promise.resolve()

  const shareBeanFlag = () => checkout.deductShareBeanUseMode === 'max'

  /** An order that exists has its own price; once the reader wants something else, its books are given back first. */
  async function ask(): Promise<Priced> {
    const { order } = checkout
    if (order && order.terms !== termsOf(checkout)) {
      checkout.order = undefined
      given = cancelMade(order)
    }
    await given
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
    if (reply && !checkout.order && (checkout.selectquan || checkout.selectka)) {
      // What was chosen for another price may not fit this one; the reader has read why.
      checkout.dropVouchers()
      return price()
    }
    failed.value = true
    refusal.value = reply?.resultDes ?? ''
    return false
  }

  function take(data: FeeCalculateDetail) {
    const { feeCalculateDetail: old, order } = checkout
    const [first] = data.loanOrderFees ?? []
    checkout.feeCalculateDetail = {
      ...(order && { ...old, orderId: order.orderId }),
      ...data,
      couponDeduction: positive(data.couponDeduction),
      ...(first && { vipType: first.vipType, transFeeReduceRuleType: first.transFeeReduceRuleType }),
    }
    checkout.groups = withFees(checkout.groups, data)
    checkout.write()
    if (!order && checkout.single && !checkout.isInternal) void countVouchers()
  }

  async function countVouchers() {
    const counts = '/client/coupon/borrowListAvailableCouponCount'
    const cards = { pageNum: 1, pageSize: 1, pageFlag: true, queryType: 1 }
    const answers = await newestCount(
      Promise.all([
        postJson<typeof quancount.value | null>(counts, checkout.feeCalculateDetail),
        getData<Rows<object>>('/client/card/query', cards),
      ]),
    )
    const [coupons, found] = answers ?? []
    if (success(coupons) && coupons.data) quancount.value = coupons.data
    if (success(found)) cardtotal.value = found.data.total ?? 0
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
