import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'

export default {
  'pagesmanagement/pages/helpCenter': (db) => asKeeper(db),
  'pagesmanagement/pages/videoPlay': (db) => asKeeper(db, { title: '新增共享' }),
} satisfies SweepLines
