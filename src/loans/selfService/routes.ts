import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/deposit/selfhelp': () => import('./selfhelp.vue'),
  'pageshome/pages/selfhelpguide': () => import('./selfhelpguide.vue'),
} satisfies FeatureRoutes
