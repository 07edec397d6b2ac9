/*
 * Maps page paths to their components, each behind a dynamic import that runs on demand.
 */
import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/publish': () => import('./publish.vue'),
  'pagesstudy/pages/editProduct': () => import('./editProduct.vue'),
  'pagesstudy/pages/createBook': () => import('./createBook.vue'),
} satisfies FeatureRoutes
