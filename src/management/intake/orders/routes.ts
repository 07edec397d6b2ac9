import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/shareVerification/shareVerificationList': () => import('./shareVerificationList.vue'),
  'pagesmanagement/shareVerification/sharebook': () => import('./sharebook.vue'),
  'pagesmanagement/shareAdd/shareAdd': () => import('./create/shareAdd.vue'),
  'pagesmanagement/shareAdd/successResult': () => import('./create/successResult.vue'),
  'pagesmanagement/shareAdd/selfhelprule': () => import('./guides/selfhelprule.vue'),
  'pagesmanagement/shareAdd/photoResultProcess': () => import('./guides/photoResultProcess.vue'),
  'pagesmanagement/shareAdd/photoResultTips': () => import('./guides/photoResultTips.vue'),
} satisfies FeatureRoutes
