import { recentTypes } from '@/orders/shared/recentTypes'
import { isSecondIn } from '@/orders/shared/secondStatus'
import { get } from '../framework/routes'
import { holdsCopies, type LoanOrderItem } from '../records/loans'

/** The reader's own order that holds a copy: a loan, or a purchase. */
get('/client/order/queryOrderItemByItemId', ({ db, visitor, fields: { bookItemId } }) => {
  const holdsIt = (order: { id: string; userId: string }, items: LoanOrderItem[]) =>
    order.userId === visitor?.userId &&
    items.some((item) => item.loanOrderId === order.id && item.bookItemId === bookItemId)
  const loan = db.orderLoans.find((order) => holdsCopies(order) && holdsIt(order, db.loanOrderItems))
  if (loan) return { id: loan.id, orderType: recentTypes.loan }
  const purchase = db.orderSeconds.find(
    (order) => !isSecondIn(order, 'cancelled') && holdsIt(order, db.orderSecondItems),
  )
  return purchase && { id: purchase.id, orderType: recentTypes.usedBook }
})
