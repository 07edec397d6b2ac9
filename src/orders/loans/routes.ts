import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/other/borrowedList': () => import('./borrowedList.vue'),
  'pagesmy/pages/other/borrowedListFind': () => import('./borrowedListFind.vue'),
  'pagesmy/pages/other/borrowedBooks': () => import('./borrowedBooks.vue'),
  'pagesmy/pages/other/userConfirmOrderSelfTakeFinish': () => import('./userConfirmOrderSelfTakeFinish.vue'),
} satisfies FeatureRoutes
