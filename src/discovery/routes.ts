import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/home/index': () => import('./home/homeIndex.vue'),
  'pageshome/pages/cityPosition': () => import('./cityPosition/cityPosition.vue'),
  'pageshome/pages/findBooks': () => import('./findBooks/findBooks.vue'),
  'pageshome/pages/searchEntry': () => import('./search/searchEntry.vue'),
} satisfies FeatureRoutes
