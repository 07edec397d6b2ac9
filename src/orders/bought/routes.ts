import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/attention': () => import('./lists/attention.vue'),
  'pagesmy/pages/other/borrowedListNew': () => import('./lists/borrowedListNew.vue'),
  'pagesmy/pages/other/borrowedListGroup': () => import('./lists/borrowedListGroup.vue'),
  'pagesmy/pages/other/loanSlipDetailSecond': () => import('./detail/loanSlipDetailSecond.vue'),
  'pagesmy/pages/other/loanSlipDetailsNew': () => import('./detail/loanSlipDetailsNew.vue'),
  'pagesmy/pages/other/loanSlipDetailGroup': () => import('./detail/loanSlipDetailGroup.vue'),
  'pagesmy/pages/other/verificationRecord': () => import('./verificationRecord.vue'),
} satisfies FeatureRoutes
