import { computed, ref, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { recordStep } from '@/foundation/async/recordStep'
import { requireStudyLogin } from '@/foundation/request/studyLogin'
import { isSelfPickup } from '@/orders/shared/studyOrder'
import { showModal, showToast } from '@/runtime/overlays'
import { every, onShow, usePage } from '@/runtime/pages'
import { afterSaleState, isSaleIn, owesDifference } from '../../afterSaleRules'
import { contactAbout } from '../../common/orderLinks'
import { lineOf, money, productOf } from '../../record/studyOrder'
import { estimateReturnFreight } from '../../returnFreight'
import { awaitsCompensation, isDropoff, postAfterSale, type AfterSaleCase } from '../afterSaleCase'
import { present, type Action } from '../cards'
import { useFreightPayment, type FreightBill } from '../useFreightPayment'
import { needsEstimate } from './buyerView'
import type { RefundCase } from './useRefundCase'
import { useReturnShipment } from './useReturnShipment'

/** What the buyer can do with the after-sale that is shown, and its refresh. */
export function useBuyerActions(refund: RefundCase) {
  const shown = computed<AfterSaleCase>(() => {
    const { sale = {}, order, bookstore } = refund
    return { sale, order, bookstore }
  })
  const state = computed(() => afterSaleState(shown.value.sale))
  const line = computed(() => lineOf(refund.order, refund.sale?.orderItemId))
  const product = computed(() => productOf(refund.order, line.value))

  const payment = useFreightPayment(refund.write)
  function askToPay(bill: FreightBill) {
    payment.balance = undefined
    payment.open(bill)
    void payment.readBalance()
  }
  const shipment = useReturnShipment(refund, askToPay)

  const refresh = () => refund.sale && !refund.submitting && !shipment.visible && refund.loadSale()
  // The page has just read the record when this is mounted.
  let hasShown = !usePage().visible
  onShow(() => {
    if (hasShown && requireStudyLogin()) void refresh()
    hasShown = true
  })
  every(30_000, () => {
    const hasEnded = ['success', 'rejected', 'closed', 'failed'].includes(state.value)
    const isOwed = state.value === 'success' && awaitsCompensation(shown.value.sale)
    if (!payment.visible && (!hasEnded || isOwed)) void refresh()
  })

  const estimate = ref<string>()
  const newest = latest()
  async function loadFreightEstimate() {
    const { sale, order, bookstore } = shown.value
    if (!needsEstimate(shown.value)) return
    const inputs = { item: line.value, quantity: sale.refundQuantity, pickupAddress: shipment.address }
    estimate.value = (await newest(estimateReturnFreight({ order, bookstore, ...inputs })))?.amount
  }
  watch([() => needsEstimate(shown.value), () => shipment.address], loadFreightEstimate, { immediate: true })

  function contactSeller() {
    const { sale, order, bookstore } = shown.value
    const peerUserId = order.sellerUserId || sale.sellerUserId || bookstore.ownerUserId
    const peer = bookstore.bookstoreName || '卖家'
    return contactAbout(order, { role: 'buyer', peerUserId, peer, status: 'refund' }, sale.orderItemId)
  }

  const cancel = recordStep({
    send: () => postAfterSale('cancel', { afterSaleId: refund.afterSaleId, reason: '买家主动撤销' }),
    read: refund.reread,
    isDone: ({ sale }) => isSaleIn(sale, 'closed'),
    done: () => showToast('申请已撤销', { icon: 'success' }),
  })
  const withdraw = async () =>
    (await showModal({ title: '撤销申请', content: '确认撤销本次退款申请？' })) &&
    (await refund.write(() => cancel()))

  function differenceButton(): Action {
    const owed = () => money(refund.sale?.freightDifference)
    const debt = { afterSaleId: refund.afterSaleId, difference: true, amount: owed() }
    const bill: FreightBill = {
      ...debt,
      label: '退货运费',
      note: '快递已确认实际运费，由你承担',
      isDue: () =>
        refund.afterSaleId === debt.afterSaleId &&
        owesDifference(shown.value.sale, 'buyer') &&
        owed() === debt.amount,
      paid() {
        showToast('支付成功', { icon: 'success' })
        return refund.loadSale()
      },
    }
    const disabled = refund.submitting || payment.isPaid(debt)
    return { name: `支付退货运费 ¥${debt.amount}`, primary: true, disabled, act: () => askToPay(bill) }
  }

  const actions = computed((): Action[] => {
    const contact = { name: '联系卖家', act: contactSeller }
    const mainContact = { ...contact, primary: true }
    if (owesDifference(shown.value.sale, 'buyer')) return [contact, differenceButton()]
    switch (state.value) {
      case 'pending':
        return [mainContact, { name: '撤销申请', disabled: refund.submitting, act: withdraw }]
      case 'returning':
        if (isDropoff(shown.value))
          return [{ name: '改为快递寄回', act: () => shipment.openSwitch('express') }, mainContact]
        return present<Action>(
          isSelfPickup(refund.order) && { name: '改为自行送回', act: () => shipment.openSwitch('dropoff') },
          { name: '去发货', primary: true, act: shipment.open },
        )
      case 'rejected':
      case 'closed':
        return [
          contact,
          { name: '重新申请', primary: true, disabled: !refund.canApply, act: refund.applyAgain },
        ]
      default:
        return [mainContact]
    }
  })

  return { shown, state, product, estimate, payment, shipment, actions, contactSeller }
}
