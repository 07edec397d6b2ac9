import type { LocalServer } from '../../../server/index'
import type { SweepLines } from '../../pages'
import { asKeeper } from '../keeper'
import { shelved } from './stock'

const ownCopy = (db: LocalServer['db']) => shelved(db).find(({ own }) => own)!

export default {
  'pagesmanagement/shelfManagement/shelfManagement': (db) => asKeeper(db),
  'pagesmanagement/shelfManagement/setShelf': (db) => asKeeper(db),
  'pagesmanagement/bookManagement/bookManagement': (db) => asKeeper(db),
  'pagesmanagement/bookManagement/chooseBook': (db) => {
    for (const { copy } of shelved(db).slice(0, 7)) copy.latticeId = '001-4-1FL'
    return asKeeper(db)
  },
  'pagesmanagement/bookManagement/shelfDetail': (db) =>
    asKeeper(db, { shelfName: ownCopy(db).copy.latticeId.slice(4) }),
  'pagesmanagement/takeoff/pages/bookTakeoff': (db) =>
    asKeeper(db, { type: 'takeOffByCode', bookId: ownCopy(db).id }),
  'pagesmanagement/bookManagement/changeShelf': (db) =>
    asKeeper(db, {}, { chooseBookList: [{ id: ownCopy(db).id }] }),
  'pagesmanagement/bookManagement/scanMovebook': (db) => asKeeper(db, { bookId: ownCopy(db).id }),
  'pagesmanagement/bookManagement/inputShelf': (db) => asKeeper(db, { categoryName: '红楼梦' }),
  'pagesmanagement/bookManagement/scanShelf': (db) => asKeeper(db, { isbnCode: ownCopy(db).title.isbnCode }),
} satisfies SweepLines
