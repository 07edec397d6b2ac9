import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesbookBasket/pages/settlement': () => import('./settlement/settlement.vue'),
  'pagesbookBasket/pages/paySuccess': () => import('./payResult/paySuccess.vue'),
  'pagesbookBasket/pages/payResult': () => import('./payResult/payResult.vue'),
  'pagesbookBasket/pages/couponList': () => import('./pickers/couponList.vue'),
  'pagesbookBasket/pages/checkList': () => import('./pickers/checkList.vue'),
  'pagesbookBasket/pages/returnDepositTips': () => import('./pickers/returnDepositTips.vue'),
  'pagesbookBasket/pages/searchResult': () => import('./pickers/searchResult.vue'),
  'pagesbookBasket/pages/depositPay': () => import('./pickers/depositPayPage.vue'),

  'pages/bookBasket/findbookBasket': () => import('./internal/findbookBasketPage.vue'),

  'pages/bookBasket/index': () => import('./screen/index.vue'),
} satisfies FeatureRoutes
