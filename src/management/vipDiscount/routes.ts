import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/premierCode': () => import('./premierCode.vue'),
} satisfies FeatureRoutes
