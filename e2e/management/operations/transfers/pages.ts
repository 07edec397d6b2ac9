import type { SweepLines } from '../../../pages'
import { asKeeper } from '../../keeper'

export default {
  'pagesmanagement/sendBooks/HomeBooks': { as: 'keeper' },
  'pagesmanagement/sendBooks/BooksDetails': (db) => asKeeper(db, { warehouseCode: '007' }),
} satisfies SweepLines
