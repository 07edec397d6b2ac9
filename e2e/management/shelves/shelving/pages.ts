import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'
import { checkedReturn } from './returned'

export default {
  'pagesmanagement/shareShelf/shareShelfList': (db) => asKeeper(db),
  'pagesmanagement/shareShelf/shelfPages': (db) => {
    const { id, qualifieds } = db.bookShares.find(({ status }) => status === 8)!
    for (const copy of qualifieds.slice(0, 3)) copy.latticeId = '001-1-1-1'
    return asKeeper(db, { orderIds: id })
  },
  'pagesmanagement/shareAdd/availableBook': (db) => {
    checkedReturn(db)
    return asKeeper(db)
  },
  'pagesmanagement/returnBook/ReturnBookGround': (db) => {
    const { order, copies } = checkedReturn(db)
    return asKeeper(db, { bookIds: copies.map(({ id }) => id).join(), orderIds: order.id })
  },
} satisfies SweepLines
