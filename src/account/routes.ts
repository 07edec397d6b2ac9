import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pages/my/index': () => import('./me/index.vue'),
  'pagesmy/pages/setUp/personalInformation': () => import('./settings/personalInformation.vue'),
  'pagesmy/pages/setUp/accountSecurity': () => import('./settings/accountSecurity.vue'),
  'pagesmy/pages/setUp/accountDelete': () => import('./settings/accountDelete.vue'),
  'pagesmy/pages/setUp/setUp': () => import('./settings/setUp.vue'),
  'pagesmy/pages/other/morePages': () => import('./settings/morePages.vue'),
  'pagesmy/pages/other/enterpriseQualification': () => import('./settings/enterpriseQualification.vue'),
  'pagesmy/pages/setUp/setName': () => import('./editor/setName.vue'),
  'pagesmy/pages/other/problemFeedback': () => import('./feedback/problemFeedback.vue'),
  'pagesmy/pages/other/questionDetails': () => import('./feedback/questionDetails.vue'),
  'pagesmy/pages/other/addressList': () => import('./address/addressList.vue'),
  'pageshome/pages/other/addAddress': () => import('./address/addAddress.vue'),
  'pageshome/pages/other/addressEditing': () => import('./address/addressEditing.vue'),
  'pageshome/pages/loginRules/index': () => import('./agreements/agreementList.vue'),
  'pageshome/pages/loginRules/serviceAgreement': () => import('./agreements/serviceAgreement.vue'),
  'pageshome/pages/loginRules/sharingAgreement': () => import('./agreements/sharingAgreement.vue'),
  'pageshome/pages/loginRules/privacyProtection': () => import('./agreements/privacyProtection.vue'),
  'pageshome/pages/other/bindPhone': () => import('./bindPhone.vue'),
} satisfies FeatureRoutes
