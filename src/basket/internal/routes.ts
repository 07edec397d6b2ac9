import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/bookBasket/findbookBasket': () => import('./findbookBasketPage.vue'),
} satisfies FeatureRoutes
