import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/pages/loanRecord': (db) => asKeeper(db, { warehouseCode: '003' }),
} satisfies SweepLines
