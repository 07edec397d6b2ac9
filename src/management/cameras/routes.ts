import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/monitoring/monitoringList': () => import('./monitoringList.vue'),
  'pagesmanagement/monitoring/monitoringCreate': () => import('./monitoringCreate.vue'),
  'pagesmanagement/monitoring/monitoringNetwork': () => import('./monitoringNetwork.vue'),
  'pagesmanagement/monitoring/monitoringSetting': () => import('./monitoringSetting.vue'),
  'pagesmanagement/monitoring/monitoringDetails': () => import('./monitoringDetails.vue'),
} satisfies FeatureRoutes
