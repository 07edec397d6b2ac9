import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/returnBook/ReturnBook': () => import('./ReturnBook.vue'),
  'pagesmanagement/bookLoan/bookLoanList': () => import('./bookLoanList.vue'),
  'pagesmanagement/bookLoan/bookLoanDetails': () => import('./bookLoanDetails.vue'),
} satisfies FeatureRoutes
