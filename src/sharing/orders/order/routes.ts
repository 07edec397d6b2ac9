import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/shareOrderResult': () => import('./shareOrderResult.vue'),
  'pagesshare/pages/shareDetails': () => import('./shareDetails.vue'),
  'pagesshare/pages/cancelShareReason': () => import('./cancelShareReason.vue'),
} satisfies FeatureRoutes
