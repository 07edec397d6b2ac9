import type { SweepLines } from '../../../pages'

type Shares = { bookShares: { id: string; ownerId: string; status: number }[] }

const shareIn =
  (wanted: number) =>
  ({ bookShares }: Shares) => ({
    query: {
      shareId: bookShares.find(({ ownerId, status }) => ownerId === 'U1001' && status === wanted)!.id,
    },
  })

export default {
  'pagesshare/pages/shareOrderResult': shareIn(2),
  'pagesshare/pages/shareDetails': shareIn(9),
  'pagesshare/pages/cancelShareReason': shareIn(2),
} satisfies SweepLines
