import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/bookBasket/index': () => import('./index.vue'),
} satisfies FeatureRoutes
