import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'

export default {
  'pagesmanagement/pages/operationalData': (db) => asKeeper(db),
} satisfies SweepLines
