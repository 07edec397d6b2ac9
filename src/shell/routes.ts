import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/index/index': () => import('./index.vue'),
} satisfies FeatureRoutes
