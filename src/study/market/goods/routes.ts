import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/goods': () => import('./goods.vue'),
} satisfies FeatureRoutes
