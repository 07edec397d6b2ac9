import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'
import { fillTodos } from './todos'

export default {
  'pagesmanagement/pages/managementHome': (db) => {
    fillTodos(db)
    return asKeeper(db)
  },
  'pagesmanagement/pages/myBookStore': { as: 'keeper' },
  'pagesmanagement/warehouseSetting/warehouseSetting': (db) => asKeeper(db),
  'pagesmanagement/warehouseSetting/paramsTypeIn': (db) =>
    asKeeper(db, { warehouseCode: '005', type: 'returnPositionLattice' }),
  'pagesmanagement/warehouseSetting/warehouseDetail': (db) => asKeeper(db),
  'pagesmanagement/warehouseSetting/warehouseUpdate': (db) => asKeeper(db, { type: 'workTime' }),
} satisfies SweepLines
