import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/handelDetails': () => import('./handelDetails.vue'),
  'pagesshare/pages/cancelSend': () => import('./cancelSend.vue'),
  'pagesshare/pages/logistics': () => import('./logistics.vue'),
  'pagesshare/pages/cancelShare': () => import('./samples/cancelShare.vue'),
  'pagesshare/pages/dealBooks': () => import('./samples/dealBooks.vue'),
  'pagesshare/pages/unqualified': () => import('./samples/unqualified.vue'),
} satisfies FeatureRoutes
