import { titleNamed } from '../../../server/records/titles'
import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/publish': (db) => ({ query: { isbn: titleNamed(db, '红楼梦').isbnCode } }),
  'pagesstudy/pages/editProduct': ({ studyListings }) => ({
    query: { id: studyListings.find((it) => it.sellerUserId === 'U1001' && it.listingType === 1)!.id },
  }),
  'pagesstudy/pages/createBook': { query: { append: 1, isbn: '9787020002207' } },
} satisfies SweepLines
