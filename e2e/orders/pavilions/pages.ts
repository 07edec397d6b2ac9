import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/warehouse': { query: { usergHouseIndex: '001' } },
  // With a pavilion nearby the page would leave at once.
  'pagesmy/pages/other/warehouseNew': ({ pavilions }) => {
    for (const pavilion of pavilions) pavilion.status = 2
    return { query: { from: 'share' } }
  },
} satisfies SweepLines
