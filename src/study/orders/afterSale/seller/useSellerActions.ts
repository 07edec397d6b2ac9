import { computed, type Ref } from 'vue'
import { recordStep } from '@/foundation/async/recordStep'
import { encodeFields } from '@/foundation/request'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import {
  compensationStatus,
  isCompensationIn,
  isFreightAdvanced,
  isSaleIn,
  originalRefundAmount,
  owesDifference,
  returnCompensationAmount,
  saleStatus,
  type StudyAfterSale,
} from '../../afterSaleRules'
import { contactAbout } from '../../common/orderLinks'
import { lineOf, money, productOf } from '../../record/studyOrder'
import { openCompensation, postAfterSale } from '../afterSaleCase'
import { contactSupport, type Action } from '../cards'
import { useFreightPayment } from '../useFreightPayment'
import { dropoffPending } from './sellerState'
import { buyerNameOf } from './sellerView'
import { useApproval } from './useApproval'
import type { HandledCase } from './useSellerCase'

interface Decision {
  operation: string
  body?: object
  text: string
  /** What the record shows from then on. */
  result: StudyAfterSale
  isDone: (sale: StudyAfterSale) => boolean
}

/** The seller's next steps; all but the sheets may be read only while a case is shown. */
export function useSellerActions(
  handled: HandledCase,
  rejection: Readonly<Ref<{ open: () => void; show: boolean } | null>>,
) {
  const shown = () => handled.shown!
  const product = computed(() => productOf(shown().order, lineOf(shown().order, shown().sale.orderItemId)))

  const payment = useFreightPayment(handled.write)
  function paid() {
    showToast('支付成功', { icon: 'success' })
    return Promise.all([handled.load(), payment.readBalance()])
  }
  const approval = useApproval(handled, payment, paid)

  function closeRejection() {
    if (rejection.value) rejection.value.show = false
  }
  const take = recordStep({
    send: ({ operation, body }: Decision) => postAfterSale(operation, body),
    read: handled.load,
    isDone: (read, { isDone }) => isDone(read.sale),
    done(reply, { text, result }) {
      if (reply) handled.amend(result)
      closeRejection()
      showToast(text, { icon: 'success' })
      void payment.readBalance()
    },
    tooLate: closeRejection,
  })
  const decide = (decision: Decision) => handled.write(() => take(decision))

  /** The dialog closes once it is done. */
  async function reject(rejectReason: string) {
    const { sale, status } = shown()
    if (status !== 'pending') return true
    await decide({
      operation: 'process',
      body: { afterSaleId: sale.id, approved: false, rejectReason },
      text: '已拒绝退款',
      result: { afterSaleStatus: saleStatus.rejected },
      isDone: (read) => isSaleIn(read, 'rejected'),
    })
    return false
  }

  async function payCompensation() {
    const { sale } = shown()
    const amount = returnCompensationAmount(sale)
    const content = `从余额支付 ¥${amount}，补偿买家垫付的退货运费。`
    if (!(await showModal({ title: '补付退货运费', content }))) return
    await decide({
      operation: `compensation/pay?${encodeFields({ afterSaleId: sale.id })}`,
      text: '运费补偿已支付',
      result: { returnCompensationStatus: compensationStatus.paid, returnCompensationAmount: amount },
      isDone: (read) => isCompensationIn(read, 'paid'),
    })
  }

  async function confirmReceipt() {
    const { sale } = shown()
    const compensation = returnCompensationAmount(sale)
    const receipts = Number(compensation)
      ? `请核对运费凭证及金额 ¥${compensation}，确认后从你的余额补偿至买家余额；余额不足时商品款照常退款，运费需充值后补付。`
      : ''
    const content = `确认已收到买家退回的商品？商品款 ¥${originalRefundAmount(sale)} 原路退回。${receipts}`
    if (!(await showModal({ title: '确认收货并退款', content, confirmText: '确认退款' }))) return
    const confirmedReturnFreight = isFreightAdvanced(sale) ? money(sale.actualReturnFreight) : undefined
    const query = encodeFields({ afterSaleId: sale.id, confirmedReturnFreight })
    await decide({
      operation: `confirmReturn?${query}`,
      text: '已提交退款',
      result: { afterSaleStatus: saleStatus.processing },
      isDone: (read) => isSaleIn(read, 'processing', 'success'),
    })
  }

  const contactBuyer: Action = {
    name: '联系买家',
    act() {
      const { sale, order } = shown()
      const peerUserId = order.buyerUserId || sale.buyerUserId
      const peer = buyerNameOf(shown())
      return contactAbout(order, { role: 'seller', peerUserId, peer, status: 'refund' }, sale.orderItemId)
    },
  }

  const main = (name: string, act: () => unknown, isBarred = false): Action => ({
    name,
    act,
    primary: true,
    disabled: isBarred || handled.submitting,
  })

  const payDifference = computed(() => {
    const owed = () => money(shown().sale.freightDifference)
    const debt = { afterSaleId: shown().sale.id!, difference: true, amount: owed() }
    const isDue = () => owesDifference(shown().sale, 'seller') && owed() === debt.amount
    const open = () =>
      payment.open({ ...debt, label: '补缴运费差额', note: '实际运费高于预估金额', isDue, paid })
    return main('支付运费差额', open, payment.isPaid(debt))
  })

  const actions = computed((): Action[] => {
    const { sale, status } = shown()
    const afterSaleId = sale.id!
    if (status === 'pending')
      return [
        { ...main('拒绝退款', () => rejection.value?.open()), primary: false },
        main('同意退款', approval.open),
      ]
    if (dropoffPending(shown())) {
      const query = { scene: 'return', afterSaleId, orderId: sale.orderId! }
      return [contactBuyer, main('核销退货码', () => openPage('/pagesstudy/pages/verify', query))]
    }
    if (status === 'freightInitialDue') {
      const amount = money(sale.estimatedReturnFreight)
      const isPaid = payment.isPaid({ afterSaleId, difference: false, amount })
      return [main(`支付退货运费 ¥${amount}`, () => approval.payFreight(amount), isPaid)]
    }
    if (status === 'freightDue')
      return [{ ...payDifference.value, name: `支付 ¥${money(sale.freightDifference)}` }]
    if (openCompensation(sale) === 'due')
      return [
        { name: '余额充值', act: () => openPage('/pagesmy/pages/balance/recharge') },
        main(`补付运费 ¥${returnCompensationAmount(sale)}`, payCompensation),
      ]
    if (openCompensation(sale) === 'review') return [{ ...contactSupport, primary: true }]
    if (status === 'received' || status === 'transit')
      return [contactBuyer, main('确认收货并退款', confirmReceipt)]
    if (['failed', 'rejected', 'closed'].includes(status)) return [contactBuyer, contactSupport]
    return status === 'refunding' ? [] : [{ ...contactBuyer, primary: true }]
  })

  return { product, payment, approval, actions, contactBuyer, payDifference, reject }
}
