import type { FeatureRoutes } from '@/runtime/routeTable'
import StarePage from './start/starePage.vue'

export default {
  // The first page of every start comes with the app itself.
  'pages/index/starePage': () => Promise.resolve({ default: StarePage }),
  'pages/index/login': () => import('./login/login.vue'),
} satisfies FeatureRoutes
