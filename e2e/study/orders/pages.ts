import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/orderDetail': ({ studyOrders }) => ({
    query: {
      id: studyOrders.find(({ status, sellerUserId }) => status === 'P1' && sellerUserId === 'U1001')!.id,
    },
  }),
  'pagesstudy/pages/verify': ({ studyOrders }) => ({
    query: { orderId: studyOrders.find(({ pickupCode }) => pickupCode === '6153')!.id },
  }),
} satisfies SweepLines
