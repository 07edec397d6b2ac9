import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/other/loanSlipDetails': () => import('./slip/loanSlipDetails.vue'),
  'pageshome/pages/other/takeTheBook': () => import('./takeTheBook.vue'),
  'pagesmy/pages/deposit/returnBookzison': () => import('./returning/returnBookzison.vue'),
  'pagesmy/pages/deposit/returnFinish': () => import('./returning/returnFinish.vue'),

  'pageshome/pages/other/encounterProblem': () => import('./help/encounterProblem.vue'),
  'pageshome/pages/other/borrowInstructions': () => import('./help/borrowInstructions.vue'),

  'pageshome/pages/findBorrowing': () => import('./inStore/findBorrowing.vue'),

  'pageshome/pages/evaluation': () => import('./rating/evaluation.vue'),
  'pageshome/pages/evaluationDetails': () => import('./rating/evaluationDetails.vue'),

  'pagesmy/pages/deposit/lock': () => import('./samples/lock.vue'),
  'pagesmy/pages/deposit/zhuanpicture': () => import('./samples/zhuanpicture.vue'),
  'pagesmy/pages/deposit/zhuanpicture2': () => import('./samples/zhuanpicture2.vue'),

  'pagesmy/pages/deposit/selfhelp': () => import('./selfService/selfhelp.vue'),
  'pageshome/pages/selfhelpguide': () => import('./selfService/selfhelpguide.vue'),
} satisfies FeatureRoutes
