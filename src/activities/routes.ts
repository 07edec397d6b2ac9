import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesActivity/pages/activeDetail': () => import('./detail/activeDetail.vue'),
  'pagesActivity/pages/activeSignIn': () => import('./detail/activeSignIn.vue'),
  'pagesActivity/pages/activeSignResult': () => import('./detail/activeSignResult.vue'),

  'pagesmanagement/activity/activeCreate': () => import('./editor/activeCreate.vue'),
  'pagesmanagement/activity/activeDraft': () => import('./editor/activeDraft.vue'),
  'pagesmanagement/activity/activeSummary': () => import('./editor/blocks/activeSummary.vue'),
  'pagesmanagement/activity/activityIntroduction': () => import('./editor/blocks/activityIntroduction.vue'),
  'pagesmanagement/activity/sameImgCropper': () => import('./editor/cover/sameImgCropper.vue'),

  'pagesActivity/pages/activeList': () => import('./lists/activeList.vue'),
  'pagesActivity/pages/activeOrder': () => import('./lists/activeOrder.vue'),
  'pagesActivity/pages/activeWarehouseList': () => import('./lists/activeWarehouseList.vue'),
  'pagesActivity/pages/activeWarehouseHistoryList': () => import('./lists/activeWarehouseHistoryList.vue'),

  'pagesmanagement/activity/activeManagement': () => import('./manage/activeManagement.vue'),
  'pagesmanagement/activity/activeDetail': () => import('./manage/activeDetail.vue'),
} satisfies FeatureRoutes
