import { showcaseId } from '../../../server/records/activities'
import type { SweepLines } from '../../pages'

export default {
  'pagesActivity/pages/activeDetail': { query: { id: showcaseId('full') } },
  'pagesActivity/pages/activeSignIn': ({ savedCodes }) => {
    const params = JSON.stringify({ activityId: showcaseId('running'), inviterUserId: '' })
    savedCodes.push({ id: 'door', data: { params }, until: Infinity, used: false })
    return { query: { scene: 'door' } }
  },
  'pagesActivity/pages/activeSignResult': { query: { id: 'BM1', activityId: showcaseId('running') } },
  'pagesActivity/pages/activeWarehouseList': ({ pavilions }) => ({
    query: { warehouseCode: pavilions[0]!.warehouseCode },
  }),
  'pagesActivity/pages/activeWarehouseHistoryList': ({ pavilions }) => ({
    query: { warehouseCode: pavilions[0]!.warehouseCode },
  }),
} satisfies SweepLines
