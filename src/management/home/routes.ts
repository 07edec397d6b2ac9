import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/pages/managementHome': () => import('./managementHome.vue'),
  'pagesmanagement/pages/myBookStore': () => import('./myBookStore.vue'),
  'pagesmanagement/warehouseSetting/warehouseSetting': () => import('./settings/warehouseSetting.vue'),
  'pagesmanagement/warehouseSetting/paramsTypeIn': () => import('./settings/paramsTypeIn.vue'),
  'pagesmanagement/warehouseSetting/warehouseDetail': () => import('./profile/warehouseDetail.vue'),
  'pagesmanagement/warehouseSetting/warehouseUpdate': () => import('./profile/warehouseUpdate.vue'),
} satisfies FeatureRoutes
