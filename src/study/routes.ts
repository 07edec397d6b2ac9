import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/home': () => import('./room/home/home.vue'),
  'pagesstudy/pages/settings': () => import('./room/settings/settings.vue'),
  'pagesstudy/pages/roomStatus': () => import('./room/status/roomStatus.vue'),
  'pagesstudy/pages/stats': () => import('./room/stats/stats.vue'),
  'pagesstudy/pages/settlement': () => import('./room/settlement/settlement.vue'),
  'pagesstudy/pages/rules': () => import('./room/rules/rules.vue'),

  'pagesstudy/pages/index': () => import('./market/browse/index.vue'),
  'pagesstudy/pages/productMarket': () => import('./market/browse/productMarket.vue'),

  'pagesstudy/pages/productDetail': () => import('./market/detail/productDetail.vue'),

  'pagesstudy/pages/goods': () => import('./market/goods/goods.vue'),

  'pagesstudy/pages/publish': () => import('./market/publish/publish.vue'),
  'pagesstudy/pages/editProduct': () => import('./market/publish/editProduct.vue'),
  'pagesstudy/pages/createBook': () => import('./market/publish/createBook.vue'),

  'pagesstudy/pages/rating': () => import('./market/ratings/rating.vue'),
  'pagesstudy/pages/orderReview': () => import('./market/ratings/orderReview.vue'),

  'pagesstudy/pages/refundApply': () => import('./orders/afterSale/buyer/refundApply.vue'),
  'pagesstudy/pages/afterSale': () => import('./orders/afterSale/seller/afterSale.vue'),

  'pagesstudy/pages/checkout': () => import('./orders/checkout/checkout.vue'),
  'pagesstudy/pages/payResult': () => import('./orders/checkout/payResult.vue'),

  'pagesstudy/pages/orderDetail': () => import('./orders/detail/orderDetail.vue'),

  'pagesstudy/pages/orders': () => import('./orders/seller/orders.vue'),
  'pagesstudy/pages/verify': () => import('./orders/seller/verify.vue'),

  'pagesstudy/pages/messages': () => import('./room/messages/messages.vue'),
  'pagesstudy/pages/noticeList': () => import('./room/messages/noticeList.vue'),
  'pagesstudy/pages/tradeChat': () => import('./room/messages/tradeChat.vue'),
} satisfies FeatureRoutes
