import { get } from '../framework/routes'
import { holdsCopies, type LoanOrderItem } from '../records/loans'

const cancelled = 9

/** The reader's own order that holds a copy: a loan (2), or a purchase (4). */
get('/client/order/queryOrderItemByItemId', ({ db, visitor, fields: { bookItemId } }) => {
  const holdsIt = (order: { id: string; userId: string }, items: LoanOrderItem[]) =>
    order.userId === visitor?.userId &&
    items.some((item) => item.loanOrderId === order.id && item.bookItemId === bookItemId)
  const loan = db.orderLoans.find((order) => holdsCopies(order) && holdsIt(order, db.loanOrderItems))
  if (loan) return { id: loan.id, orderType: 2 }
  const purchase = db.orderSeconds.find(
    (order) => order.status !== cancelled && holdsIt(order, db.orderSecondItems),
  )
  return purchase && { id: purchase.id, orderType: 4 }
})
