import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/bookstoreMap': () => import('./bookstoreMap.vue'),
} satisfies FeatureRoutes
