import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import type { OrderLoan } from '../records/loans'

/** Unpaid, cancelled, and failed to be supplied. */
const neverLent = [1, 11, 12]

/** On loan, or delivered by courier. */
const withReader = [4, 22, 23, 24]

/** 5 with the reader, 2 on its way back, 1 back; none for a copy that is still in its pavilion or on its way. */
function stateOf({ status, orderType }: OrderLoan) {
  if (status === 13) return 1
  if (orderType === 2) return 2
  return withReader.includes(status) ? 5 : undefined
}

/** Every copy that a reader has borrowed, the latest first. */
export const borrowedBy = (db: Db, userId: string) =>
  db.orderLoans
    .filter((order) => order.userId === userId && !neverLent.includes(order.status))
    .sort((one, other) => other.orderTime.localeCompare(one.orderTime))
    .flatMap((order) => {
      const status = stateOf(order)
      return db.loanOrderItems
        .filter(({ loanOrderId }) => loanOrderId === order.id)
        .map(({ id, loanOrderId, categoryId, categoryName, author, smallImgId, frontImgId }) => ({
          id,
          loanOrderId,
          status,
          categoryId,
          categoryName,
          author,
          smallImgId,
          frontImgId,
        }))
    })

get('/client/orderLoan/myOrderItems', ({ db, user, fields }) =>
  paged(borrowedBy(db, fields.ownerId || user.userId), fields),
)
