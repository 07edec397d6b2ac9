import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/smartLock/lockList': () => import('./lockList.vue'),
  'pagesmanagement/smartLock/lockAdd': () => import('./lockAdd.vue'),
  'pagesmanagement/smartLock/lockDetail': () => import('./lockDetail.vue'),
  'pagesmanagement/smartLock/deviceBinding': () => import('./deviceBinding.vue'),
  'pagesmanagement/smartLock/installDraw': () => import('./installDraw.vue'),
  'pagesmanagement/pages/openManagement': () => import('./openManagement.vue'),
} satisfies FeatureRoutes
