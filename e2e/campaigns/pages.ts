import type { SweepLines } from '../pages'

export default {
  'pageshome/pages/activity': { query: { url: 'reading_benefit' } },
  'pageshome/pages/activity6': { query: { id: 'AP7' } },
  'pageshome/pages/activity7': { query: { id: 'AP8' } },
  'pagesknowledge/pages/groupDetails': (db) => ({ query: { id: db.groupActivities[0]!.id } }),
} satisfies SweepLines
