import type { LocalServer } from '../../../server/index'
import { titleNamed } from '../../../server/records/titles'
import type { SweepLines } from '../../pages'

const reader = 'U1001'

/** Opens a writer on a post of the given kind, which it makes the reader's own. */
const editing = (kind: 1 | 2 | 3 | 4) => (db: LocalServer['db']) => {
  const note = db.bookNotes.find(({ noteType }) => noteType === (kind === 4 ? 4 : 1))!
  return { query: { id: Object.assign(note, { userId: reader, noteType: kind }).id } }
}

export default {
  'pagesmy/pages/other/noteReadWrite': editing(1),
  'pagesknowledge/pages/other/knowledgeWrite': editing(2),
  'pagesknowledge/pages/other/pictureWrite': editing(3),
  'pagesknowledge/pages/other/shuzhaiWrite': editing(4),
  'pagesknowledge/pages/other/shuzhaiPreview': (db) => ({
    ...editing(4)(db),
    from: 'pagesknowledge/pages/other/shuzhaiWrite',
    async steps(phone) {
      await phone.fill('请录入书摘', '那是最好的时代，那是最坏的时代。')
      await phone.tap('预览海报')
    },
  }),
  'pagesknowledge/pages/other/excerptPublish': editing(4),
  'pagesknowledge/pages/other/excerptCreate': { query: { categoryName: '瓦尔登湖' } },
  'pagesmy/pages/other/bookReviewWrite': ({ bookReviews }) => ({
    query: { chuandata: JSON.stringify({ ...bookReviews[0], status: 3, rejectionReason: '与图书无关' }) },
  }),
  'pagesmy/pages/other/bookReviewSelect': { query: { from: 'shudan' } },
  'pagesmy/pages/other/bookReviewCreated': (db) => ({ query: { isbn: titleNamed(db, '红楼梦').isbnCode } }),
  'pagesmy/pages/other/shuDanWrite': ({ bookLists }) => ({
    query: { id: bookLists.find(({ userId, listType }) => userId === reader && listType === '1')!.id },
  }),
} satisfies SweepLines
