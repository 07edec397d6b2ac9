import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/operationalData': () => import('./operationalData.vue'),
} satisfies FeatureRoutes
