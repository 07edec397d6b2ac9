import { showcaseId } from '../../../server/records/activities'
import type { SweepLines } from '../../pages'

export default {
  'pagesmanagement/activity/activeManagement': (db) => ({
    as: 'keeper',
    query: { warehouseCode: db.pavilions[0]!.warehouseCode },
  }),
  'pagesmanagement/activity/activeDetail': { as: 'keeper', query: { id: showcaseId('summarised') } },
  'pagesmanagement/activity/activeCreate': { query: { id: showcaseId('own'), type: 'management' } },
  'pagesmanagement/activity/activeSummary': {
    as: 'keeper',
    query: { id: showcaseId('summarised'), activityName: '汪曾祺的人间滋味' },
  },
  'pagesmanagement/activity/activityIntroduction': (db) => ({
    storage: {
      activityIntroduction: db.activities.find(({ id }) => id === showcaseId('summarised'))!.summaryContent,
    },
  }),
} satisfies SweepLines
