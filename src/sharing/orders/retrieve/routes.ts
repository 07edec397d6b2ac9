import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/shareOrderRetrieve': () => import('./shareOrderRetrieve.vue'),
  'pagesshare/pages/shareOrderRetrieveCreate': () => import('./shareOrderRetrieveCreate.vue'),
  'pagesshare/pages/shareOrderRetrieveDetails': () => import('./shareOrderRetrieveDetails.vue'),
  'pagesshare/pages/shareOrderRetrieveResult': () => import('./shareOrderRetrieveResult.vue'),
} satisfies FeatureRoutes
