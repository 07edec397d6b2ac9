import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/shareVerification/shareVerificationDetail': (db) =>
    asKeeper(db, { rowId: db.bookShares.find(({ status }) => status === 4)!.id }),
  'pagesmanagement/shareVerification/verificationCheck': (db) =>
    asKeeper(db, { rowId: db.bookShares.find(({ status }) => status === 3)!.id, shareBookNo: 7 }),
} satisfies SweepLines
