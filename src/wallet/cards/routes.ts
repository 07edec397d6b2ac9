import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/checkBindnew': () => import('./checkBindnew.vue'),
  'pagesmy/pages/other/checkDetails': () => import('./checkDetails.vue'),
  'pagesmy/pages/other/checkDraw': () => import('./gifts/checkDraw.vue'),
  'pagesmy/pages/other/checkBuy': () => import('./buying/checkBuy.vue'),
  'pagesmy/pages/other/checkBuydetail': () => import('./buying/checkBuydetail.vue'),
  'pagesmy/pages/other/checkBuysettlement': () => import('./buying/checkBuysettlement.vue'),
  'pagesmy/pages/other/checkPaySuccess': () => import('./orders/checkPaySuccess.vue'),
  'pagesmy/pages/other/checkHistoryOrderlist': () => import('./orders/checkHistoryOrderlist.vue'),
  'pagesmy/pages/other/checkOrderDetails': () => import('./orders/checkOrderDetails.vue'),
  'pagesmy/pages/other/checkInvoiceOpen': () => import('./invoices/checkInvoiceOpen.vue'),
  'pagesmy/pages/other/checkInvoice': () => import('./invoices/checkInvoice.vue'),
} satisfies FeatureRoutes
