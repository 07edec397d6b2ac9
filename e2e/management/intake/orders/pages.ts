import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/shareVerification/shareVerificationList': (db) => asKeeper(db),
  'pagesmanagement/shareVerification/sharebook': (db) =>
    asKeeper(db, { rowId: db.bookShares.find(({ status }) => status === 14)!.id }),
  'pagesmanagement/shareAdd/shareAdd': (db) => asKeeper(db),
  'pagesmanagement/shareAdd/successResult': (db) => asKeeper(db, { id: db.bookShares[0]!.id }),
} satisfies SweepLines
