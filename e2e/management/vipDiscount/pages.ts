import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'

export default {
  'pagesmanagement/pages/premierCode': (db) => {
    const { vipDiscountCode, ...query } = db.vipDiscounts[0]!
    return asKeeper(db, query, { vipDiscountCode })
  },
} satisfies SweepLines
