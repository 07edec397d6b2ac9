import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/shelfManagement/shelfManagement': () => import('./layout/shelfManagement.vue'),
  // Shelves are set up on the same page.
  'pagesmanagement/shelfManagement/setShelf': () => import('./layout/shelfManagement.vue'),
  'pagesmanagement/bookManagement/bookManagement': () => import('./books/bookManagement.vue'),
  'pagesmanagement/bookManagement/chooseBook': () => import('./books/chooseBook.vue'),
  'pagesmanagement/bookManagement/shelfDetail': () => import('./books/shelfDetail.vue'),
  'pagesmanagement/takeoff/pages/bookTakeoff': () => import('./books/bookTakeoff.vue'),
  'pagesmanagement/bookManagement/changeShelf': () => import('./moving/changeShelf.vue'),
  'pagesmanagement/bookManagement/scanMovebook': () => import('./moving/scanMovebook.vue'),
  'pagesmanagement/bookManagement/inputShelf': () => import('./found/inputShelf.vue'),
  'pagesmanagement/bookManagement/scanShelf': () => import('./found/scanShelf.vue'),
} satisfies FeatureRoutes
