import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/buyBooks': () => import('./buyBooks.vue'),
} satisfies FeatureRoutes
