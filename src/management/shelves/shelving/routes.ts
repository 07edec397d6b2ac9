import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/shareShelf/shareShelfList': () => import('./shareShelfList.vue'),
  'pagesmanagement/shareShelf/shelfPages': () => import('./shelfPages.vue'),
  'pagesmanagement/shareAdd/availableBook': () => import('./availableBook.vue'),
  'pagesmanagement/returnBook/ReturnBookGround': () => import('./ReturnBookGround.vue'),
} satisfies FeatureRoutes
