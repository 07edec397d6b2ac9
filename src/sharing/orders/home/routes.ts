import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/index': () => import('./index.vue'),
} satisfies FeatureRoutes
