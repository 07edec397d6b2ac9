import { daysFromNow } from '../../../server/framework/time'
import type { SweepLines } from '../../pages'

export default {
  'pagesshare/pages/shareOrderRetrieve': { storage: { retrievalRuleDialog: true } },
  'pagesshare/pages/shareOrderRetrieveCreate': ({ copies }) => {
    const own = copies
      .filter(({ shareUserId, status }) => shareUserId === 'U1001' && status === 1)
      .slice(0, 3)
    for (const copy of own) copy.shareTime = daysFromNow(-400)
    return { query: { bookItemIds: own.map(({ id }) => id).join() } }
  },
  'pagesshare/pages/shareOrderRetrieveDetails': ({ orderReturns }) => ({
    query: { id: orderReturns[0]!.id },
  }),
  'pagesshare/pages/shareOrderRetrieveResult': ({ orderProducts }) => ({
    as: 'keeper',
    query: { id: orderProducts[0]!.id, orderType: 4 },
  }),
} satisfies SweepLines
