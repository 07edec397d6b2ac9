/*
 * Maps the page paths of this feature to the components that show them. Each value is a function
 * around a dynamic import, so a page's code is fetched when the function is called and not when
 * the table is read. The entries are grouped by the folder of the component, which is why prefixes
 * such as `pagesmy` and `pageshome` turn up in several groups.
 */
import type { FeatureRoutes } from '@/runtime/routeTable'

/**
 * Key and file are independent: `pagesmy/knowledge/index` opens `circle/index.vue`. A component
 * can therefore move with a change to its import alone, whereas a changed key breaks navigation
 * that still uses the old path. Similar names are separate pages, as with `shuDanList` and
 * `shuDanList2`. The import paths are literals so that the bundler can find each component and
 * split it off. `satisfies` checks the table against `FeatureRoutes` without widening the type of
 * its keys.
 */
export default {
  'pageshome/pages/readAssistant': () => import('./assistant/readAssistant.vue'),
  'pageshome/pages/selectContent': () => import('./assistant/selectContent.vue'),

  'pagesmy/knowledge/index': () => import('./circle/index.vue'),

  'pageshome/pages/shuDanList': () => import('./lists/shuDanList.vue'),
  'pagesmy/pages/other/shuDanList2': () => import('./lists/shuDanList2.vue'),
  'pagesmy/pages/other/noteReadOrder': () => import('./lists/noteReadOrder.vue'),
  'pagesbooklist/pages/myBooklist': () => import('./lists/reading/myBooklist.vue'),
  'pagesbooklist/pages/createBooklist': () => import('./lists/reading/createBooklist.vue'),
  'pagesbooklist/pages/editBooklist': () => import('./lists/reading/editBooklist.vue'),
  'pagesbooklist/pages/relevanceBook': () => import('./lists/reading/relevanceBook.vue'),
  'pagesbooklist/pages/booklistDetail': () => import('./lists/reading/booklistDetail.vue'),
  'pagesbooklist/pages/booklistDetailToKnow': () => import('./lists/reading/booklistDetailToKnow.vue'),

  'pageshome/pages/noteDetail': () => import('./reading/detail/noteDetail.vue'),
  'pageshome/pages/bookReviewDetail': () => import('./reading/detail/bookReviewDetail.vue'),
  'pagesknowledge/pages/other/knowledgeDetail': () => import('./reading/detail/knowledgeDetail.vue'),
  'pagesknowledge/pages/other/pictureDetail': () => import('./reading/detail/pictureDetail.vue'),
  'pagesknowledge/pages/other/shuzhaiDetail': () => import('./reading/detail/shuzhaiDetail.vue'),
  'pagesmy/pages/other/shuDanDetail': () => import('./reading/detail/shuDanDetail.vue'),
  'pagesmy/pages/other/myKnowledge': () => import('./reading/lists/myKnowledge.vue'),
  'pagesmy/pages/other/noteReadlist': () => import('./reading/lists/noteReadlist.vue'),
  'pagesmy/pages/other/noteReadSearch': () => import('./reading/lists/noteReadSearch.vue'),
  'pagesmy/pages/other/persionLike': () => import('./reading/lists/persionLike.vue'),

  'pagesknowledge/pages/other/knowledgeSearch': () => import('./search/knowledgeSearch.vue'),

  'pagesmy/pages/other/noteReadWrite': () => import('./writing/note/noteReadWrite.vue'),
  'pagesmy/pages/other/bookReviewWrite': () => import('./writing/review/bookReviewWrite.vue'),
  'pagesmy/pages/other/bookReviewSelect': () => import('./writing/picker/bookReviewSelect.vue'),
  'pagesmy/pages/other/bookReviewCreated': () => import('./writing/picker/bookReviewCreated.vue'),
  'pagesmy/pages/other/shuDanWrite': () => import('./writing/booklist/shuDanWrite.vue'),
  'pagesknowledge/pages/other/knowledgeWrite': () => import('./writing/posts/knowledgeWrite.vue'),
  'pagesknowledge/pages/other/pictureWrite': () => import('./writing/posts/pictureWrite.vue'),
  'pagesknowledge/pages/other/shuzhaiWrite': () => import('./writing/excerpt/shuzhaiWrite.vue'),
  'pagesknowledge/pages/other/shuzhaiPreview': () => import('./writing/excerpt/shuzhaiPreview.vue'),
  'pagesknowledge/pages/other/excerptCreate': () => import('./writing/excerpt/excerptCreate.vue'),
  'pagesknowledge/pages/other/excerptPublish': () => import('./writing/excerpt/excerptPublish.vue'),
} satisfies FeatureRoutes
