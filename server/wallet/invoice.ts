import type { InvoiceForm } from '@/wallet/cards/invoices/invoice'
import { get, ownOrder, post, refuse } from '../framework/routes'
import { checkedInvoice, totalOf } from './orderCard'

/** An invoice's state by that of its order: it is issued when the cards leave. */
const states: Record<number, number> = { 1: 1, 2: 2, 3: 2, 4: 2, 5: 3, 6: 3, 7: 6 }

post<InvoiceForm>('/client/invoice/add', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  if (order.status === 7) refuse('订单已取消')
  if (order.invoice) refuse('该订单已申请发票')
  order.invoice = checkedInvoice(call.body)
})

get('/client/invoice/detail', (call) => {
  const order = ownOrder(call.db.orderCards, call)
  if (!order.invoice) refuse('该订单没有发票')
  return { ...order.invoice, status: states[order.status], orderMoney: totalOf(order) }
})
