import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/warehouse': () => import('./warehouse.vue'),
  'pagesmy/pages/other/warehouseNew': () => import('./warehouseNew.vue'),
} satisfies FeatureRoutes
