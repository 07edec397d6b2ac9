import { reactive, ref } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { orZero } from '@/foundation/money'
import { showToast } from '@/runtime/overlays'
import { is } from '../../afterSaleRules'
import { lineOf, money } from '../../record/studyOrder'
import { estimateReturnFreight, type FreightEstimate } from '../../returnFreight'
import { isMoneyText, isReturn, postAfterSale } from '../afterSaleCase'
import type { FreightPayment } from '../useFreightPayment'
import { approvalPayer, hasFreight, needsFreightPayment } from './sellerState'
import type { HandledCase } from './useSellerCase'

/** Agreeing to an after-sale, with the estimated return freight and its payment. */
export function useApproval(handled: HandledCase, payment: FreightPayment, paid: () => unknown) {
  const visible = ref(false)
  const draft = ref('')
  const estimating = ref(false)
  const source = ref<FreightEstimate['source']>()
  let estimateToken = 0

  const shown = () => handled.shown!

  async function open() {
    const own = ++estimateToken
    const { sale, order, bookstore } = shown()
    visible.value = true
    source.value = undefined
    estimating.value = hasFreight(shown())
    draft.value = estimating.value ? '' : '0.00'
    if (!estimating.value) return

    const item = lineOf(order, sale.orderItemId)
    const quantity = sale.refundQuantity || item.quantity || 1
    const estimate = await estimateReturnFreight({ order, bookstore, item, quantity })
    if (own !== estimateToken) return
    estimating.value = false
    draft.value = estimate?.amount ?? ''
    source.value = estimate?.source
  }

  function fault() {
    const { sale, bookstore } = shown()
    if (estimating.value) return '正在计算运费，请稍候'
    if (isReturn(sale) && !bookstore.addressDetail) return '请先完善书房退货地址'
    const statesFreight = hasFreight(shown()) && approvalPayer(sale) === 2
    return statesFreight && !isMoneyText(draft.value) ? '请输入有效运费金额' : ''
  }

  const termsOf = (freight: string) => ({
    returnFreightPayer: approvalPayer(shown().sale),
    estimatedReturnFreight: orZero(freight),
  })
  /** `text` says so, unless the freight is paid next. */
  const agree = recordStep({
    send: (freight: string, _text?: string) =>
      postAfterSale('process', { afterSaleId: shown().sale.id, approved: true, ...termsOf(freight) }),
    read: handled.load,
    isDone: ({ sale }) => is(sale.sellerResult, 1) || is(sale.afterSaleStatus, 3, 4, 5, 6, 7, 8),
    done(reply, freight, text) {
      // Another try at the payment must not post the approval again.
      const due = needsFreightPayment(shown(), freight) && { returnFreightPayStatus: 1 }
      if (reply) handled.amend({ sellerResult: 1, ...termsOf(freight), ...due })
      if (text) showToast(text, { icon: 'success' })
    },
  })
  const approve = async (freight: string, text?: string) =>
    shown().status === 'pending' && agree(freight, text)

  /** The estimate is paid with the approval, or later when that payment wasn't made. */
  function payFreight(amount: string) {
    const isApproved = () => is(shown().sale.sellerResult, 1)
    payment.open({
      afterSaleId: shown().sale.id!,
      difference: false,
      amount,
      label: '预计退货运费',
      note: '实际运费以快递揽收后为准',
      isDue() {
        const { sale, status } = shown()
        if (!isApproved()) return status === 'pending' && needsFreightPayment(shown(), amount)
        const isUnpaid = is(sale.afterSaleStatus, 1) && !is(sale.returnFreightPayStatus, 2, 4)
        return isUnpaid && money(sale.estimatedReturnFreight) === amount
      },
      before: async () => isApproved() || approve(amount),
      paid,
      unpaid: handled.load,
    })
  }

  function confirm() {
    if (!visible.value || handled.submitting) return
    if (fault()) return showToast(fault())
    visible.value = false
    if (needsFreightPayment(shown(), draft.value)) return payFreight(money(draft.value))
    return handled.write(() => approve(draft.value, '已同意退款'))
  }

  return reactive({ visible, draft, estimating, source, open, confirm, payFreight })
}

export type Approval = ReturnType<typeof useApproval>
