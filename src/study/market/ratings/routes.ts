import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/rating': () => import('./rating.vue'),
  'pagesstudy/pages/orderReview': () => import('./orderReview.vue'),
} satisfies FeatureRoutes
