import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmy/pages/setUp/messenger': () => import('./messenger.vue'),
  'pagesmy/pages/setUp/advanced': () => import('./advanced.vue'),
  'pagesmy/pages/setUp/honorRoll': () => import('./honorRoll.vue'),
  'pagesmy/pages/other/messengerRule': () => import('./messengerRule.vue'),
  'pagesmy/pages/other/recommend': () => import('./recommend.vue'),
  'pagesmy/pages/other/messengerShare2': () => import('./messengerShare2.vue'),
} satisfies FeatureRoutes
