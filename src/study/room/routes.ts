import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesstudy/pages/home': () => import('./home/home.vue'),
  'pagesstudy/pages/settings': () => import('./settings/settings.vue'),
  'pagesstudy/pages/roomStatus': () => import('./status/roomStatus.vue'),
  'pagesstudy/pages/stats': () => import('./stats/stats.vue'),
  'pagesstudy/pages/settlement': () => import('./settlement/settlement.vue'),
  'pagesstudy/pages/rules': () => import('./rules/rules.vue'),
} satisfies FeatureRoutes
