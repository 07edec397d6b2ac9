import type { SweepLines } from '../../pages'

export default {
  'pagesshare/pages/cancelSend': ({ unQualified, addresses }) => ({
    storage: {
      address: addresses[0],
      cancelBook: unQualified
        .filter(({ ownerId, dealStatus }) => ownerId === 'U1001' && dealStatus === 3)
        .map((record) => ({ ...record, proposalDealType: 4, dealTypetextb: '捐赠山区' })),
    },
  }),
  'pagesshare/pages/logistics': ({ handleOrders }) => ({ query: { shareId: handleOrders[0]!.id } }),
  'pagesshare/pages/unqualified': ({ unQualified }) => ({
    query: { shareId: unQualified.find((row) => row.ownerId === 'U1001' && row.itemSource === 1)!.shareId },
  }),
} satisfies SweepLines
