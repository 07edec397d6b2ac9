import type { SweepLines } from '../pages'
import { groupBuy, newBook, shelve, usedCopies } from './handOver'

export default {
  'pagesbookBasket/pages/settlementBuyused': (db) => ({
    storage: usedCopies(db, shelve(db, '红楼梦', '003', 2)),
  }),
  'pagesbookBasket/pages/settlementBuynew': (db) => ({ storage: newBook(db) }),
  'pagesbookBasket/pages/settlementBuygroup': (db) => ({ storage: groupBuy(db) }),
  'pagesbookBasket/pages/paySuccessNew': { query: { payStatus: 0 } },
  'pagesbookBasket/pages/paySuccessGroup': ({ orderNews }) => ({
    query: { payStatus: 1 },
    storage: { orderId: orderNews.find(({ groupId }) => groupId)!.id },
  }),
} satisfies SweepLines
