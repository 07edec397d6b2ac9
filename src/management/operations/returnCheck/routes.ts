import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/returnBook/ReturnBookDetail': () => import('./ReturnBookDetail.vue'),
  'pagesmanagement/returnBook/ReturnBookHeyan': () => import('./ReturnBookHeyan.vue'),
  'pagesmanagement/returnBook/ReturnBookHeyan2': () => import('./ReturnBookHeyan2.vue'),
  'pagesmanagement/returnBook/ReturnBookMore': () => import('./ReturnBookMore.vue'),
  'pagesmanagement/returnBook/ReturnBookMoreHeyan': () => import('./ReturnBookMoreHeyan.vue'),
} satisfies FeatureRoutes
