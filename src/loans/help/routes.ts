import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/other/encounterProblem': () => import('./encounterProblem.vue'),
  'pageshome/pages/other/borrowInstructions': () => import('./borrowInstructions.vue'),
} satisfies FeatureRoutes
