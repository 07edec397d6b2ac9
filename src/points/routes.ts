import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesPoints/spendPoints/submitOrder': () => import('./checkout/submitOrder.vue'),

  'pagesPoints/earnPoints/earnPoints': () => import('./earn/earnPoints.vue'),
  'pagesPoints/earnPoints/myPoints': () => import('./earn/myPoints.vue'),
  'pagesPoints/earnPoints/pointsRules': () => import('./earn/pointsRules.vue'),
  'pagesmy/pages/other/integralGrade': () => import('./earn/integralGrade.vue'),
  'pagesmy/pages/other/integralGradeList': () => import('./earn/integralGradeList.vue'),

  'pages/mall/mallList': () => import('./mall/mallList.vue'),
  'pagesPoints/pointsMall/mallDetails': () => import('./mall/mallDetails.vue'),
  'pagesPoints/pointsMall/applicableStores': () => import('./mall/applicableStores.vue'),

  'pagesPoints/spendPoints/selfOrdering': () => import('./orders/selfOrdering.vue'),
  'pagesPoints/spendPoints/expressOrdering': () => import('./orders/expressOrdering.vue'),
  'pagesPoints/spendPoints/virtualOrdering': () => import('./orders/virtualOrdering.vue'),
  'pagesPoints/spendPoints/submitOrderResult': () => import('./orders/submitOrderResult.vue'),
  'pagesPoints/spendPoints/submitOrderResultTemp': () => import('./orders/submitOrderResultTemp.vue'),
  'pagesPoints/earnPoints/pointsOrder': () => import('./orders/pointsOrder.vue'),
  'pagesPoints/pointsMall/mallOrderList': () => import('./orders/mallOrderList.vue'),
} satisfies FeatureRoutes
