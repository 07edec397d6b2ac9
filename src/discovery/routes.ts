import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/cityPosition': () => import('./cityPosition/cityPosition.vue'),
} satisfies FeatureRoutes
