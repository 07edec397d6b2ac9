import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/other/persionCenter': () => import('./persionCenter.vue'),
  'pageshome/pages/other/sharedBooks': () => import('./sharedBooks.vue'),
  'pagesmy/pages/other/followsList': () => import('./followsList.vue'),
  'pagesmy/pages/other/customHome': () => import('./customHome.vue'),
} satisfies FeatureRoutes
