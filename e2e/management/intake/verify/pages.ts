import type { SweepLines } from '../../../pages'
import { asKeeper, knowsLabellingRule } from '../../keeper'

export default {
  'pagesmanagement/shareVerification/shareVerificationDetail': (db) => {
    knowsLabellingRule(db)
    // Labels are printed afterwards, so that no search for a printer covers the page.
    for (const pavilion of db.pavilions) pavilion.sharePrintlnType = 1
    return asKeeper(db, { rowId: db.bookShares.find(({ status }) => status === 4)!.id })
  },
  'pagesmanagement/shareVerification/verificationCheck': (db) =>
    asKeeper(db, { rowId: db.bookShares.find(({ status }) => status === 3)!.id, shareBookNo: 7 }),
} satisfies SweepLines
