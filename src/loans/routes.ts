import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/other/loanSlipDetails': () => import('./slip/loanSlipDetails.vue'),
  'pageshome/pages/other/takeTheBook': () => import('./takeTheBook.vue'),
  'pagesmy/pages/deposit/returnBookzison': () => import('./returning/returnBookzison.vue'),
  'pagesmy/pages/deposit/returnFinish': () => import('./returning/returnFinish.vue'),
} satisfies FeatureRoutes
