import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/paySuccess': () => import('./paySuccess.vue'),
  'pagesmy/pages/other/paySuccessAddtime': () => import('./paySuccessAddtime.vue'),
} satisfies FeatureRoutes
