import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/inventory/inventoryRecord': () => import('./inventoryRecord.vue'),
  'pagesmanagement/inventory/inventoryReport': () => import('./inventoryReport.vue'),
  'pagesmanagement/inventory/inventoryBook': () => import('./inventoryBook.vue'),
  'pagesmanagement/inventory/inventoryDetail': () => import('./inventoryDetail.vue'),
} satisfies FeatureRoutes
