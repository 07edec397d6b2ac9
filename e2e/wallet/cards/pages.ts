import type { SweepLines } from '../../pages'

export default {
  'pagesmy/pages/other/checkDetails': ({ cards }) => ({
    query: { id: cards.find(({ status }) => status === 4)!.id, finishedStatus: 1 },
  }),
  'pagesmy/pages/other/checkDraw': { as: 'visitor', query: { id: 'ZS2', inviterShareBookNo: '10000001' } },
  'pagesmy/pages/other/checkBuydetail': { query: { id: 'KX1', cardType: 1 } },
  'pagesmy/pages/other/checkBuysettlement': ({ cardInfos, addresses }) => ({
    storage: {
      address: addresses[0],
      checkSettlement: {
        booklist: [{ ...cardInfos.find(({ type }) => type === 2)!, amount: 2 }],
        cardType: 2,
      },
    },
  }),
  'pagesmy/pages/other/checkPaySuccess': ({ orderCards }) => {
    const { id } = orderCards.find(({ payMethod }) => payMethod === 3)!
    return { query: { payStatus: 0, payMethod: 3, orderId: id, realPrice: 1850 } }
  },
  'pagesmy/pages/other/checkOrderDetails': ({ orderCards }) => ({
    query: { id: orderCards.find(({ payMethod }) => payMethod === 3)!.id },
  }),
  'pagesmy/pages/other/checkInvoice': ({ orderCards }) => {
    const { id, status } = orderCards.find(({ invoice }) => invoice)!
    return { query: { id, status } }
  },
} satisfies SweepLines
