import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesshare/pages/bookDetails': () => import('./bookDetails.vue'),
  'pagesshare/pages/borrowSetting': () => import('./borrowSetting.vue'),
  'pagesshare/pages/relellRun': () => import('./relellRun.vue'),
  'pagesshare/pages/offBooks': () => import('./offBooks.vue'),
} satisfies FeatureRoutes
