import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/balance/balanceIndex': () => import('./balance/balanceIndex.vue'),
  'pagesmy/pages/balance/balanceDetails': () => import('./balance/balanceDetails.vue'),
  'pagesmy/pages/balance/recharge': () => import('./balance/recharge.vue'),
  'pagesmy/pages/balance/cashOut': () => import('./balance/cashOut.vue'),
  'pagesmy/pages/balance/shareBorrowing': () => import('./details/shareBorrowing.vue'),
  'pagesmy/pages/balance/transactionRecharge': () => import('./details/transactionRecharge.vue'),
  'pagesmy/pages/balance/compensationIncome': () => import('./details/compensationIncome.vue'),
  'pagesmy/pages/deposit/dealDetails': () => import('./details/dealDetails.vue'),
  'pagesmy/pages/other/checkdealDetails': () => import('./details/checkdealDetails.vue'),
  'pagesmy/pages/deposit/depositIndex': () => import('./deposit/depositIndex.vue'),
  'pagesmy/pages/deposit/depositDetails': () => import('./deposit/depositDetails.vue'),
  'pagesmy/pages/deposit/payDeposit': () => import('./deposit/payDeposit.vue'),
  'pagesmy/pages/deposit/returnDeposit': () => import('./deposit/returnDeposit.vue'),
  'pagesmy/pages/deposit/returnDepositlist': () => import('./deposit/returnDepositlist.vue'),
  'pagesmy/pages/deposit/returnSuccess': () => import('./deposit/returnSuccess.vue'),
  'pagesBean/myBean': () => import('./beans/myBean.vue'),
  'pagesmy/pages/setUp/memberVip': () => import('./membership/memberVip.vue'),
  'pagesmy/pages/setUp/memberMyVip': () => import('./membership/memberMyVip.vue'),
  'pagesmy/pages/setUp/memberVipNote': () => import('./membership/memberVipNote.vue'),
} satisfies FeatureRoutes
