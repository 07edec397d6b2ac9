import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/index': () => import('./index.vue'),
  'pagesstudy/pages/productMarket': () => import('./productMarket.vue'),
} satisfies FeatureRoutes
