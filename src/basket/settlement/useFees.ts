import { post, postJson, type Reply } from '@/foundation/request'
import { positive, withoutBeans, type FeeCalculateDetail } from '@/payment/feeCalculateDetail'
import { usePricing } from '../shared/usePricing'
import { useVoucherCounts } from '../shared/useVoucherCounts'
import { orderLoanItems, withFees } from './checkout'
import { termsOf, type Checkout } from './useCheckout'

type Priced = Reply<FeeCalculateDetail> | undefined

/** The price of the loan, and the vouchers that can be used for it. */
export function useFees(checkout: Checkout) {
  const { quancount, cardtotal, countVouchers } = useVoucherCounts('borrow')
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

  function giveUp() {
    // The order has probably lapsed: the next submission makes a new one.
    if (checkout.order) checkout.order = undefined
    // A coupon chosen for another price may not fit this one; the refusal has been shown.
    else if (checkout.selectquan || checkout.selectka) checkout.dropVouchers()
    else return false
    return true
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
    if (!order) void countVouchers(checkout.feeCalculateDetail)
  }

  return { ...usePricing({ ask, take, giveUp }), quancount, cardtotal }
}
