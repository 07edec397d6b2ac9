import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/home/index': () => import('./home/homeIndex.vue'),
  'pageshome/pages/cityPosition': () => import('./cityPosition/cityPosition.vue'),
  'pageshome/pages/findBooks': () => import('./findBooks/findBooks.vue'),
  'pageshome/pages/searchEntry': () => import('./search/searchEntry.vue'),
  'pages/bookCity/index': () => import('./bookCity/bookCityIndex.vue'),
  'pages/usedBook/usedBook': () => import('./usedBook/usedBook.vue'),
  'pageshome/pages/listPage': () => import('./sections/listPage.vue'),
  'pageshome/pages/leiSearchEntry': () => import('./categories/leiSearchEntry.vue'),
  'pageshome/pages/homeTitleResult': () => import('./scanResult/homeTitleResult.vue'),
  'pageshome/pages/other/bookShelfFindBook': () => import('./shelves/bookShelfFindBook.vue'),
  'pageshome/pages/other/freeBooks': () => import('./shelves/freeBooks.vue'),
} satisfies FeatureRoutes
