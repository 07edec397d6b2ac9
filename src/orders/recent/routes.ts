import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/borrowedListOrder': () => import('./borrowedListOrder.vue'),
} satisfies FeatureRoutes
