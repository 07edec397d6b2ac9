import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/attention': () => import('./bought/lists/attention.vue'),
  'pagesmy/pages/other/borrowedListNew': () => import('./bought/lists/borrowedListNew.vue'),
  'pagesmy/pages/other/borrowedListGroup': () => import('./bought/lists/borrowedListGroup.vue'),
  'pagesmy/pages/other/loanSlipDetailSecond': () => import('./bought/detail/loanSlipDetailSecond.vue'),
  'pagesmy/pages/other/loanSlipDetailsNew': () => import('./bought/detail/loanSlipDetailsNew.vue'),
  'pagesmy/pages/other/loanSlipDetailGroup': () => import('./bought/detail/loanSlipDetailGroup.vue'),
  'pagesmy/pages/other/verificationRecord': () => import('./bought/verificationRecord.vue'),

  'pagesmy/pages/other/buyBooks': () => import('./buyOut/buyBooks.vue'),

  'pagesmy/pages/other/returnBooks': () => import('./courier/returnBooks.vue'),
  'pagesmy/pages/other/returnBookResualt': () => import('./courier/returnBookResualt.vue'),

  'pagesmy/pages/other/borrowedList': () => import('./loans/borrowedList.vue'),
  'pagesmy/pages/other/borrowedListFind': () => import('./loans/borrowedListFind.vue'),
  'pagesmy/pages/other/borrowedBooks': () => import('./loans/borrowedBooks.vue'),
  'pagesmy/pages/other/userConfirmOrderSelfTakeFinish': () =>
    import('./loans/userConfirmOrderSelfTakeFinish.vue'),

  'pagesmy/pages/other/warehouse': () => import('./pavilions/warehouse.vue'),
  'pagesmy/pages/other/warehouseNew': () => import('./pavilions/warehouseNew.vue'),

  'pagesmy/pages/other/borrowedListOrder': () => import('./recent/borrowedListOrder.vue'),

  'pagesmy/pages/other/paySuccess': () => import('./results/paySuccess.vue'),
  'pagesmy/pages/other/paySuccessAddtime': () => import('./results/paySuccessAddtime.vue'),
} satisfies FeatureRoutes
