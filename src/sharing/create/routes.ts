import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/shareAd': () => import('./form/shareAd.vue'),
  'pagesshare/pages/shareWarehouse': () => import('./pickers/shareWarehouse.vue'),
  'pagesshare/pages/shareWarehouseMore': () => import('./pickers/shareWarehouseMore.vue'),
  'pagesshare/pages/warehouse': () => import('./pickers/warehouse.vue'),
  'pagesshare/pages/photoResult': () => import('./photo/photoResult.vue'),
  'pagesshare/pages/shareConfirm': () => import('./photo/shareConfirm.vue'),
  'pagesshare/pages/shareSubmit': () => import('./photo/shareSubmit.vue'),
  'pagesshare/pages/paySuccessShare': () => import('./photo/paySuccessShare.vue'),
  'pagesshare/pages/selfhelprule': () => import('./help/selfhelprule.vue'),
  'pagesshare/pages/shareNotice': () => import('./help/shareNotice.vue'),
  'pagesshare/pages/shareAgreement': () => import('./help/shareAgreement.vue'),
  'pagesshare/pages/photoResultProcess': () => import('./help/photoResultProcess.vue'),
  'pagesshare/pages/photoResultTips': () => import('./help/photoResultTips.vue'),
} satisfies FeatureRoutes
