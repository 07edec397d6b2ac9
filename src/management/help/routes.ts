import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/helpCenter': () => import('./helpCenter.vue'),
  'pagesmanagement/pages/videoPlay': () => import('./videoPlay.vue'),
} satisfies FeatureRoutes
