import type { SweepLines } from '../pages'

export default {
  'pagesknowledge/pages/bookstoreApply': { query: { chuanid: '102' } },
  'pagesknowledge/pages/bookstoreDetail': { query: { chuanid: '102' } },
  'pagesknowledge/pages/bookstoreHandover': { query: { chuanid: '103' } },
  'pagesbookBasket/joinConstruction/joinConstruction': { query: { chuanid: 'JA101' } },
  'pagesmy/pages/other/bookstoreDetail': { query: { id: '103' } },
  'pageshome/pages/donate': ({ organizeGroups }) => ({
    storage: { selectgroup: { ...organizeGroups[0], scSelectIndex: 0 } },
  }),
  'pagescollection/pages/bookCollectionDetails': { query: { id: 'OP1' } },
} satisfies SweepLines
