import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/deposit/lock': () => import('./lock.vue'),
  'pagesmy/pages/deposit/zhuanpicture': () => import('./zhuanpicture.vue'),
  'pagesmy/pages/deposit/zhuanpicture2': () => import('./zhuanpicture2.vue'),
} satisfies FeatureRoutes
