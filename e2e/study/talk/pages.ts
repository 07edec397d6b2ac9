import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/tradeChat': ({ chatRooms, studyOrders }) => {
    Object.assign(studyOrders[1]!, { sellerUserId: 'U1001', buyerUserId: 'U1002' })
    return { query: { roomId: chatRooms[1]!.id, peerUserId: 'U1002', peer: '阿木' } }
  },
  'pagesstudy/pages/goods': { query: { tab: 'platformOff' } },
} satisfies SweepLines
