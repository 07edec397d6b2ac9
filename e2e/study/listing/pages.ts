import type { SweepLines } from '../../pages'

export default {
  'pagesstudy/pages/productDetail': ({ studyListings }) => ({
    query: { id: studyListings.find(({ listingType }) => listingType === 1)!.id },
  }),
  'pagesstudy/pages/orderReview': ({ studyOrders }) => ({
    query: { id: studyOrders.find(({ status }) => status === 'P5')!.id },
  }),
} satisfies SweepLines
