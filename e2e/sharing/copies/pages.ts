import type { SweepLines } from '../../pages'

export default {
  'pagesshare/pages/bookDetails': ({ copies }) => ({
    query: {
      id: copies.find(({ shareUserId, loanTimes }) => shareUserId === 'U1001' && loanTimes)!.id,
      from: 1,
      cactive: 0,
    },
  }),
  'pagesshare/pages/offBooks': ({ unQualified }) => ({
    query: { warehouseCode: unQualified.find(({ ownerId }) => ownerId === 'U1001')!.onShelfWarehouseId },
  }),
} satisfies SweepLines
