import type { Db } from '../framework/records'
import { get, paged } from '../framework/routes'

/** Unpaid, cancelled, and failed to be supplied. */
const neverLent = [1, 11, 12]

/** Every copy that a reader has borrowed, the latest first. */
export const borrowedBy = (db: Db, userId: string) =>
  db.orderLoans
    .filter((order) => order.userId === userId && !neverLent.includes(order.status))
    .sort((one, other) => other.orderTime.localeCompare(one.orderTime))
    .flatMap((order) => {
      // 5 on loan, 2 on its way back
      const status = order.status === 13 ? 1 : order.orderType === 2 ? 2 : 5
      return db.loanOrderItems
        .filter(({ loanOrderId }) => loanOrderId === order.id)
        .map(({ id, loanOrderId, categoryId, categoryName, author, smallImgId, frontImgId }) => ({
          ...{ id, loanOrderId, status },
          ...{ categoryId, categoryName, author, smallImgId, frontImgId },
        }))
    })

get('/client/orderLoan/myOrderItems', ({ db, user, fields }) =>
  paged(borrowedBy(db, fields.ownerId || user.userId), fields),
)
