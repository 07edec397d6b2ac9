import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/bookLoan/secondOrderList': () => import('./secondOrderList.vue'),
  'pagesmanagement/bookLoan/secondOrderDetails': () => import('./secondOrderDetails.vue'),
} satisfies FeatureRoutes
