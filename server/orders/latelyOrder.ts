import type { Db } from '../framework/records'
import { get } from '../framework/routes'
import { loanRow } from '../records/loans'
import { newRow } from '../records/newOrders'
import { productOrderRow } from '../records/productOrders'
import { newestFirst } from '../records/purchases'
import { shareRow } from '../records/shares'
import { secondRow } from '../records/usedOrders'
import { boughtInStudies } from '../study/personalBookstoreOrder'

function ordersOf(db: Db, userId: string): { orderTime: string }[] {
  const own = <Order extends { userId: string }>(orders: Order[]) =>
    orders.filter((order) => order.userId === userId)
  return [
    ...db.bookShares
      .filter(({ ownerId }) => ownerId === userId)
      .map((share) => ({ ...shareRow(db, share), orderType: 1, orderTime: share.createTime })),
    ...own(db.orderLoans).map((order) => {
      const { warehouseCode, ...row } = loanRow(db, order)
      return { ...row, orderType: 2, warehouseId: warehouseCode }
    }),
    ...own(db.orderNews).map((order) => ({ ...newRow(order), orderType: order.orderType === 2 ? 5 : 3 })),
    ...own(db.orderSeconds).map((order) => ({ ...secondRow(db, order), orderType: 4 })),
    ...boughtInStudies(db, userId).map((order) => ({ ...order, orderType: 4 })),
    ...own(db.orderProducts).map((order) => {
      const orderProduct = productOrderRow(db, order)
      const { id, orderStatus: status, orderTime } = orderProduct
      return { id, status, orderTime, orderType: 6, orderProduct }
    }),
  ]
}

/** A reader's orders of every kind, newest first; `queryType` 2 asks for the few on the me tab. */
get('/client/order/queryLatelyOrder', ({ db, user, fields }) =>
  newestFirst(ordersOf(db, user.userId)).slice(0, fields.queryType === '2' ? 2 : undefined),
)
