import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/checkout': ({ studyListings }) => ({
    query: { id: studyListings.find(({ deliveryType }) => deliveryType === 3)!.id },
  }),
  'pagesstudy/pages/payResult': ({ studyOrders }) => ({
    query: { payType: 'balance', orderIds: studyOrders.find(({ status }) => status === 'P1')!.id },
  }),
} satisfies SweepLines
