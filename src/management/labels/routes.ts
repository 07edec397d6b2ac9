import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/printLabel': () => import('./printLabel.vue'),
} satisfies FeatureRoutes
