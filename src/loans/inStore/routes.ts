import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/findBorrowing': () => import('./findBorrowing.vue'),
} satisfies FeatureRoutes
