import type { SweepLines } from '../pages'
import { searching } from '../searching'

export default {
  'pagesknowledge/pages/bookstoreApply': { query: { chuanid: '102' } },
  'pagesknowledge/pages/bookstoreDetail': { query: { chuanid: '102' } },
  'pagesknowledge/pages/bookstoreHandover': ({ users }) => ({
    query: { chuanid: '103' },
    steps: searching(users[2]!.shareBookNo),
  }),
  'pagesknowledge/pages/bookstoreConfirm': {
    from: 'pagesknowledge/pages/bookstoreApply',
    query: { chuanid: '103' },
    steps: (phone) => phone.tap('下一步'),
  },
  'pagesbookBasket/joinConstruction/joinConstruction': { query: { chuanid: 'JA101' } },
  'pagesmy/pages/other/bookstoreDetail': { query: { id: '103' } },
  'pageshome/pages/donate': ({ organizeGroups }) => ({
    storage: { selectgroup: { ...organizeGroups[0], scSelectIndex: 0 } },
  }),
  'pagescollection/pages/bookCollectionDetails': { query: { id: 'OP1' } },
} satisfies SweepLines
