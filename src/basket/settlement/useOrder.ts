import { ref } from 'vue'
import { findBooksBasket } from '@/foundation/records/findBooksBasket'
import { isSettled, payOrder, runPayment, type PayMethod } from '@/foundation/pay/payments'
import { postJson, success } from '@/foundation/request'
import { useAction } from '@/foundation/async/useAction'
import { positive } from '@/payment/feeCalculateDetail'
import { setStorage } from '@/phone/storage'
import { hideToast, showModal, showToast } from '@/runtime/overlays'
import { replacePage, topPage, usePage } from '@/runtime/pages'
import { writePaidOrder } from '@/loans/shared/paidOrder'
import { isMobile, orderLoanItems } from './checkout'
import { findMade, stateOf, type MadeOrder } from './madeOrder'
import { termsOf, type Checkout } from './useCheckout'
import type { useFees } from './useFees'

/**
 * From the button to the pay result. Whatever is lost on the way, an order is made once and paid once: before anything
 * is sent again, the server is asked what has become of it.
 */
export function useOrder(checkout: Checkout, { getFeeCalculate, settled }: ReturnType<typeof useFees>) {
  const page = usePage()
  const settlementPayShow = ref(false)
  const shareBeanFlag = () => checkout.deductShareBeanUseMode === 'max'

  const clickPayBtnq = useAction(async () => {
    if (!isMobile(checkout.mobile)) return showToast('请填写11位正确的手机号', { duration: 2000 })
    // Another copy costs the same, but it is another order.
    if (checkout.order && checkout.order.terms !== termsOf(checkout)) void getFeeCalculate()
    if (!(await settled()) || !(await mayUseCoupon())) return
    setStorage('allNum', 1)
    if (await orderOnce()) await payOnce()
  })

  /** A coupon that is worth more than the loan is used up all the same. */
  async function mayUseCoupon() {
    const { selectquan, feeCalculateDetail: fee } = checkout
    if (!selectquan || positive(selectquan.limitSmall) <= positive(fee?.realRent)) return true
    return showModal({ title: '提示', content: '每张券只能使用一次，您确认使用吗？' })
  }

  /** True when there is an order that waits for its payment. */
  async function orderOnce(): Promise<boolean> {
    if (checkout.order) {
      const state = await stateOf(checkout.order)
      if (state === 'paid') openPayResult()
      if (state !== 'gone') return state === 'unpaid'
      checkout.order = undefined
    }
    const earlier = await lookForOrder()
    return earlier ? !!checkout.order || clickPayBtn() : false
  }

  async function lookForOrder() {
    const found = await findMade(checkout)
    if (found?.order) keep(found.order)
    return found
  }

  function keep({ orderId, orderNum }: MadeOrder) {
    checkout.order = { orderId, orderNum, terms: termsOf(checkout) }
    writePaidOrder(orderId, orderNum)
    if (checkout.findBooks)
      findBooksBasket.remove(...checkout.rows.map((row) => row.bookItemId || row.id || ''))
  }

  async function clickPayBtn() {
    const reply = await postJson<{ orderId?: string } | null>('/client/orderLoan/add', {
      addressId: '',
      cardIds: checkout.selectka,
      collectType: 1,
      couponId: checkout.selectquan?.couponId ?? '',
      depositPayMethod: '',
      shareBeanFlag: shareBeanFlag(),
      mobile: checkout.mobile,
      orderLoanItems: orderLoanItems(checkout.groups, true),
      payMethod: '',
      time: checkout.day,
      transportCouponId: '',
      warehouseItemType: checkout.isScanBook ? '3' : '1',
      oldTotalPay: checkout.feeCalculateDetail?.totalPay,
    })
    if (!reply) {
      // The order may exist all the same.
      await lookForOrder()
      if (checkout.order) hideToast()
      return !!checkout.order
    }
    if (!success(reply) || !reply.data?.orderId) {
      showToast(reply.resultDes ?? '', { duration: 2000 })
      void getFeeCalculate()
      return false
    }
    keep({ orderId: reply.data.orderId, orderNum: checkout.groups.length })
    return true
  }

  /** Opens the pay sheet, or settles at once what costs nothing. */
  async function payOnce() {
    if (!positive(checkout.feeCalculateDetail?.totalPay)) {
      const fields = { payMethod: 2, depositPayMethod: 3, shareBeanFlag: shareBeanFlag() } as const
      const reply = await payOrder('payremaining', { ...checkout.order, ...fields })
      if (!success(reply)) return checkPaid()
      if (isSettled(reply.data)) return openPayResult()
    }
    await openSettlementPay()
  }

  async function openSettlementPay() {
    void getFeeCalculate()
    if (await settled()) settlementPayShow.value = true
    else showToast('获取订单费用失败')
  }

  /** Pays as the sheet says, which has closed itself: the rows of fee and deposit, -1 without one. */
  const clickbtn = useAction(async (row: number, depositRow: number, beans: boolean) => {
    const { outcome, tradeNo, reply } = await runPayment(() =>
      payOrder('payremaining', {
        ...checkout.order,
        payMethod: (2 - row) as PayMethod,
        depositPayMethod: (2 - depositRow) as PayMethod,
        shareBeanFlag: beans,
      }),
    )
    if (outcome !== 'refused') openPayResult(tradeNo)
    else if (!reply) await checkPaid()
  })

  /** After an answer that was lost: what has been paid is not paid again. */
  async function checkPaid() {
    if (!checkout.order || (await stateOf(checkout.order)) !== 'paid') return
    hideToast()
    openPayResult()
  }

  async function cancelPay() {
    if (!(await showModal({ title: '提示', content: '确认取消支付?' }))) return
    settlementPayShow.value = false
    openPayResult()
  }

  /** The result takes the place of the checkout; it reads the order from storage, or waits for the trade. */
  function openPayResult(tradeNo?: string) {
    if (topPage() !== page) return
    void replacePage('/pagesbookBasket/pages/paySuccess', {
      booktype: 0,
      tradeNo,
      isInternalWarehouse: checkout.isInternal ? 1 : 2,
      isBorrowInStore: checkout.findBooks ? 1 : 2,
      isScanBook: checkout.isScanBook,
    })
  }

  return {
    settlementPayShow,
    submitting: clickPayBtnq.busy,
    paying: clickbtn.busy,
    clickPayBtnq,
    clickbtn,
    cancelPay,
  }
}
