import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/loanRecord': () => import('./loanRecord.vue'),
} satisfies FeatureRoutes
