import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/shareAd': () => import('./create/form/shareAd.vue'),
  'pagesshare/pages/shareWarehouse': () => import('./create/pickers/shareWarehouse.vue'),
  'pagesshare/pages/shareWarehouseMore': () => import('./create/pickers/shareWarehouseMore.vue'),
  'pagesshare/pages/warehouse': () => import('./create/pickers/warehouse.vue'),
  'pagesshare/pages/photoResult': () => import('./create/photo/photoResult.vue'),
  'pagesshare/pages/shareConfirm': () => import('./create/photo/shareConfirm.vue'),
  'pagesshare/pages/shareSubmit': () => import('./create/photo/shareSubmit.vue'),
  'pagesshare/pages/paySuccessShare': () => import('./create/photo/paySuccessShare.vue'),
  'pagesshare/pages/selfhelprule': () => import('./create/help/selfhelprule.vue'),
  'pagesshare/pages/shareNotice': () => import('./create/help/shareNotice.vue'),
  'pagesshare/pages/shareAgreement': () => import('./create/help/shareAgreement.vue'),
  'pagesshare/pages/photoResultProcess': () => import('./create/help/photoResultProcess.vue'),
  'pagesshare/pages/photoResultTips': () => import('./create/help/photoResultTips.vue'),

  'pagesshare/pages/bookDetails': () => import('./orders/copies/bookDetails.vue'),
  'pagesshare/pages/borrowSetting': () => import('./orders/copies/borrowSetting.vue'),
  'pagesshare/pages/relellRun': () => import('./orders/copies/relellRun.vue'),
  'pagesshare/pages/offBooks': () => import('./orders/copies/offBooks.vue'),

  'pagesshare/pages/handelDetails': () => import('./orders/handling/handelDetails.vue'),
  'pagesshare/pages/cancelSend': () => import('./orders/handling/cancelSend.vue'),
  'pagesshare/pages/logistics': () => import('./orders/handling/logistics.vue'),
  'pagesshare/pages/cancelShare': () => import('./orders/handling/samples/cancelShare.vue'),
  'pagesshare/pages/dealBooks': () => import('./orders/handling/samples/dealBooks.vue'),
  'pagesshare/pages/unqualified': () => import('./orders/handling/samples/unqualified.vue'),

  'pagesshare/pages/index': () => import('./orders/home/index.vue'),

  'pagesshare/pages/shareOrderResult': () => import('./orders/order/shareOrderResult.vue'),
  'pagesshare/pages/shareDetails': () => import('./orders/order/shareDetails.vue'),
  'pagesshare/pages/cancelShareReason': () => import('./orders/order/cancelShareReason.vue'),

  'pagesshare/pages/shareOrderRetrieve': () => import('./orders/retrieve/shareOrderRetrieve.vue'),
  'pagesshare/pages/shareOrderRetrieveCreate': () => import('./orders/retrieve/shareOrderRetrieveCreate.vue'),
  'pagesshare/pages/shareOrderRetrieveDetails': () =>
    import('./orders/retrieve/shareOrderRetrieveDetails.vue'),
  'pagesshare/pages/shareOrderRetrieveResult': () => import('./orders/retrieve/shareOrderRetrieveResult.vue'),
} satisfies FeatureRoutes
