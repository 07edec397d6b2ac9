import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/bookDetails': () => import('./bookDetails.vue'),
} satisfies FeatureRoutes
