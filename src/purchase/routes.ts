import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesbookBasket/pages/settlementBuyused': () => import('./used/settlementBuyused.vue'),
  'pagesbookBasket/pages/settlementBuynew': () => import('./newBooks/settlementBuynew.vue'),
  'pagesbookBasket/pages/settlementBuygroup': () => import('./newBooks/settlementBuygroup.vue'),
  'pagesbookBasket/pages/paySuccessNew': () => import('./result/paySuccessNew.vue'),
  'pagesbookBasket/pages/paySuccessGroup': () => import('./result/paySuccessGroup.vue'),
} satisfies FeatureRoutes
