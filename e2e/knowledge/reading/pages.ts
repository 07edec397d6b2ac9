import type { Db } from '../../../server/framework/records'
import type { SweepLines } from '../../pages'
import { searching } from '../../searching'

const note = (type: number) => (db: Db) => ({
  query: { chuanid: db.bookNotes.find(({ noteType }) => noteType === type)!.id },
})

export default {
  'pageshome/pages/noteDetail': note(1),
  'pagesknowledge/pages/other/knowledgeDetail': note(2),
  'pagesknowledge/pages/other/pictureDetail': note(3),
  'pagesknowledge/pages/other/shuzhaiDetail': note(4),
  'pageshome/pages/bookReviewDetail': (db) => ({ query: { chuanbenid: db.bookReviews[0]!.id } }),
  'pagesmy/pages/other/shuDanDetail': (db) => ({ query: { id: db.bookLists[0]!.id } }),
  'pagesmy/pages/other/noteReadSearch': { steps: searching('读') },
  'pagesknowledge/pages/other/knowledgeSearch': { steps: searching('书') },
} satisfies SweepLines
