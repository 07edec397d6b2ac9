import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/messages': () => import('./messages.vue'),
  'pagesstudy/pages/noticeList': () => import('./noticeList.vue'),
  'pagesstudy/pages/tradeChat': () => import('./tradeChat.vue'),
} satisfies FeatureRoutes
