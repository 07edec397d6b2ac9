import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/productDetail': () => import('./productDetail.vue'),
} satisfies FeatureRoutes
