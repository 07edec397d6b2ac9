import { computed } from 'vue'
import { encodeFields, success } from '@/foundation/request'
import { showModal, showToast } from '@/runtime/overlays'
import { openPage } from '@/runtime/pages'
import {
  is,
  originalRefundAmount,
  owesDifference,
  returnCompensationAmount,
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

/** The seller's next steps; all but the sheets may be read only while a case is shown. */
export function useSellerActions(handled: HandledCase, askWhyRejected: () => unknown) {
  const shown = () => handled.shown!
  const product = computed(() => productOf(shown().order, lineOf(shown().order, shown().sale.orderItemId)))

  function done(text: string) {
    showToast(text, { icon: 'success' })
    return Promise.all([handled.load(), payment.readBalance()])
  }
  const paid = () => done('支付成功')
  const payment = useFreightPayment(handled.write)
  const approval = useApproval(handled, payment, paid)

  /** True when the server has taken it. */
  async function send(operation: string, body: object, text: string, result: StudyAfterSale) {
    let isTaken = false
    await handled.write(async () => (isTaken = success(await postAfterSale(operation, body))))
    if (isTaken) {
      handled.amend(result)
      void done(text)
    }
    return isTaken
  }

  async function reject(rejectReason: string) {
    const { sale, status } = shown()
    if (status !== 'pending') return true
    const body = { afterSaleId: sale.id, approved: false, rejectReason }
    return send('process', body, '已拒绝退款', { afterSaleStatus: 2 })
  }

  async function payCompensation() {
    const { sale } = shown()
    const amount = returnCompensationAmount(sale)
    const content = `从余额支付 ¥${amount}，补偿买家垫付的退货运费。`
    if (!(await showModal({ title: '补付退货运费', content }))) return
    const result = { returnCompensationStatus: 2, returnCompensationAmount: amount }
    await send(`compensation/pay?${encodeFields({ afterSaleId: sale.id })}`, {}, '运费补偿已支付', result)
  }

  async function confirmReceipt() {
    const { sale } = shown()
    const compensation = returnCompensationAmount(sale)
    const receipts = Number(compensation)
      ? `请核对运费凭证及金额 ¥${compensation}，确认后从你的余额补偿至买家余额；余额不足时商品款照常退款，运费需充值后补付。`
      : ''
    const content = `确认已收到买家退回的商品？商品款 ¥${originalRefundAmount(sale)} 原路退回。${receipts}`
    if (!(await showModal({ title: '确认收货并退款', content, confirmText: '确认退款' }))) return
    const wasAdvanced = is(sale.returnMethod, 2) && is(sale.returnFreightPayer, 2)
    const confirmedReturnFreight = wasAdvanced ? money(sale.actualReturnFreight) : undefined
    const query = encodeFields({ afterSaleId: sale.id, confirmedReturnFreight })
    await send(`confirmReturn?${query}`, {}, '已提交退款', { afterSaleStatus: 7 })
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
    const isDue = () => owesDifference(shown().sale, 2) && owed() === debt.amount
    const open = () =>
      payment.open({ ...debt, label: '补缴运费差额', note: '实际运费高于预估金额', isDue, paid })
    return main('支付运费差额', open, payment.isPaid(debt))
  })

  const actions = computed((): Action[] => {
    const { sale, status } = shown()
    const afterSaleId = sale.id!
    if (status === 'pending')
      return [{ ...main('拒绝退款', askWhyRejected), primary: false }, main('同意退款', approval.open)]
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
