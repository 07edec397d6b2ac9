import type { SweepLines } from '../../pages'
import { asKeeper, knowsLabellingRule } from '../keeper'
import { labelItems } from './labelItems'

export default {
  'pagesmanagement/pages/printLabel': (db) => {
    knowsLabellingRule(db)
    const { id, qualifieds } = db.bookShares.find(({ status }) => status === 7)!
    return asKeeper(db, { shareId: id, printType: 'shelf' }, { printList: labelItems(db, qualifieds) })
  },
} satisfies SweepLines
