import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/shareVerification/shareVerificationDetail': () => import('./shareVerificationDetail.vue'),
  'pagesmanagement/shareVerification/verificationCheck': () => import('./verificationCheck.vue'),
} satisfies FeatureRoutes
