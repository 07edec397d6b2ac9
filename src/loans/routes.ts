import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/other/takeTheBook': () => import('./takeTheBook.vue'),
} satisfies FeatureRoutes
