import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'
import { loanOf } from './keeperLoans'

export default {
  'pagesmanagement/returnBook/ReturnBook': (db) => asKeeper(db, { statusId: 1, isAllCheck: 1 }),
  'pagesmanagement/bookLoan/bookLoanList': (db) => asKeeper(db),
  'pagesmanagement/bookLoan/bookLoanDetails': (db) => asKeeper(db, { id: loanOf(db, '理想国').order.id }),
} satisfies SweepLines
