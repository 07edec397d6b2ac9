import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/bookLoan/secondOrderList': (db) => asKeeper(db, { warehouseCode: '007' }),
  'pagesmanagement/bookLoan/secondOrderDetails': (db) =>
    asKeeper(db, { warehouseCode: '007', id: db.orderSeconds.find(({ status }) => status === 3)!.id }),
} satisfies SweepLines
