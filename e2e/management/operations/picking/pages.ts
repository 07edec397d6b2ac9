import type { LocalServer } from '../../../../server/index'
import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

const picking = (orders: { id: string; status: number }[], status: number) =>
  `PH${orders.find((order) => order.status === status)!.id}`

const orderIds = (db: LocalServer['db'], loan: number, purchase: number) =>
  JSON.stringify([
    [picking(db.orderLoans, loan)],
    [picking(db.orderSeconds, purchase)],
    [`PH${db.orderProducts[0]!.id}`],
  ])

export default {
  'pagesmanagement/bookMatching/BookMatching': (db) => asKeeper(db, { warehouseCode: '007' }),
  'pagesmanagement/bookMatching/BookMatchingDetail': (db) => asKeeper(db, { id: picking(db.orderLoans, 27) }),
  'pagesmanagement/bookMatching/BookMatchrun': (db) => asKeeper(db, { orderIds: orderIds(db, 2, 3) }),
  'pagesmanagement/bookMatching/BookMatchResult': (db) => asKeeper(db, { orderIds: orderIds(db, 27, 10) }),
} satisfies SweepLines
