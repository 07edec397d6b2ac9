import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/activity': () => import('./coupons/activity.vue'),
  'pageshome/pages/activity6': () => import('./coupons/activity6.vue'),
  'pageshome/pages/activity7': () => import('./coupons/activity7.vue'),
  'pageshome/pages/messageList': () => import('./list/messageList.vue'),
  'pagesknowledge/pages/groupBuyHome': () => import('./groupBuys/groupBuyHome.vue'),
  'pagesknowledge/pages/groupDetails': () => import('./groupBuys/groupDetails.vue'),
  'pagesknowledge/pages/freeCenter': () => import('./freeCentre/freeCenter.vue'),
  'pagesknowledge/pages/freeWaters': () => import('./gift/freeWaters.vue'),
} satisfies FeatureRoutes
