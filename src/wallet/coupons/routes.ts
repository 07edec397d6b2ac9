import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/cardVoucher': () => import('./cardVoucher.vue'),
  'pagesmy/pages/other/cardVoucherPay': () => import('./cardVoucherPay.vue'),
  'pagesmy/pages/other/cardVoucherMa': () => import('./cardVoucherMa.vue'),
} satisfies FeatureRoutes
