import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/bookMatching/BookMatching': () => import('./BookMatching.vue'),
  'pagesmanagement/bookMatching/BookMatchingDetail': () => import('./BookMatchingDetail.vue'),
  'pagesmanagement/bookMatching/BookMatchrun': () => import('./BookMatchrun.vue'),
  'pagesmanagement/bookMatching/BookMatchResult': () => import('./BookMatchResult.vue'),
} satisfies FeatureRoutes
