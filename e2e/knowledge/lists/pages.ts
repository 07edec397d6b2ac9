import type { LocalServer } from '../../../server/index'
import type { SweepLines } from '../../pages'

const ownList = ({ bookLists }: LocalServer['db']) => ({
  query: { bookListId: bookLists.find(({ title }) => title === '今年想读完的书')!.id },
})

export default {
  'pagesbooklist/pages/booklistDetail': ownList,
  'pagesbooklist/pages/booklistDetailToKnow': ownList,
  'pagesbooklist/pages/editBooklist': ownList,
  'pagesbooklist/pages/relevanceBook': { query: { categoryName: '记' } },
  'pagesmy/pages/other/noteReadOrder': ({ orderNotes, bookNotes }) => {
    const bought = { noteId: bookNotes[0]!.id, noteTitle: '重读红楼', amount: 2, paid: true }
    orderNotes.push({ ...bought, id: '20240507093000', userId: 'U1001', orderTime: '2024-05-07 09:30:00' })
    return {}
  },
} satisfies SweepLines
