import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/evaluation': () => import('./evaluation.vue'),
  'pageshome/pages/evaluationDetails': () => import('./evaluationDetails.vue'),
} satisfies FeatureRoutes
