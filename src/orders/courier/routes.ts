import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/returnBooks': () => import('./returnBooks.vue'),
  'pagesmy/pages/other/returnBookResualt': () => import('./returnBookResualt.vue'),
} satisfies FeatureRoutes
