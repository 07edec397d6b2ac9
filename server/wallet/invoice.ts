import { invoiceStatus, type InvoiceForm } from '@/wallet/cards/invoices/invoice'
import { isIn } from '@/wallet/cards/orders/cardOrderCodes'
import { get, ownOrder, post, refuse } from '../framework/routes'
import { checkedInvoice, totalOf, type OrderCard } from './orderCard'

/** An invoice is issued when the cards leave. */
function statusOf(order: OrderCard) {
  if (isIn(order, 'unpaid')) return invoiceStatus.notStarted
  if (isIn(order, 'cancelled')) return invoiceStatus.cancelled
  return isIn(order, 'sent', 'finished') ? invoiceStatus.issued : invoiceStatus.due
}

post<InvoiceForm>('/client/invoice/add', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  if (isIn(order, 'cancelled')) refuse('订单已取消')
  if (order.invoice) refuse('该订单已申请发票')
  order.invoice = checkedInvoice(call.body)
})

get('/client/invoice/detail', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  if (!order.invoice) refuse('该订单没有发票')
  return { ...order.invoice, status: statusOf(order), orderMoney: totalOf(order) }
})
