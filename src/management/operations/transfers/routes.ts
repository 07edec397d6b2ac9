import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/sendBooks/HomeBooks': () => import('./HomeBooks.vue'),
  'pagesmanagement/sendBooks/BooksDetails': () => import('./BooksDetails.vue'),
} satisfies FeatureRoutes
