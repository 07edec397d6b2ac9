import type { SweepLines } from '../../pages'

const query = { id: 'O001' }

export default {
  'pageshome/pages/other/organizationHome': { query: { ...query, warehouseCode: '001' } },
  'pageshome/pages/organize/home': { query },
  'pageshome/pages/organize/borrowBooks': { query },
  'pageshome/pages/organize/contentList': { query: { ...query, type: 'books' } },
  'pageshome/pages/organize/cultureDetail': (db) => ({ query: { id: db.organizeCultures[0]!.id } }),
  'pageshome/pages/organize/link': (_db, origin) => ({ query: { url: `${origin}/clause/help-1.html` } }),
} satisfies SweepLines
