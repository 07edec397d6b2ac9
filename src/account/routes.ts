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

  'pageshome/pages/other/persionCenter': () => import('./profile/persionCenter.vue'),
  'pageshome/pages/other/sharedBooks': () => import('./profile/sharedBooks.vue'),
  'pagesmy/pages/other/followsList': () => import('./profile/followsList.vue'),
  'pagesmy/pages/other/customHome': () => import('./profile/customHome.vue'),

  'pagesmy/pages/setUp/messenger': () => import('./referral/messenger.vue'),
  'pagesmy/pages/setUp/advanced': () => import('./referral/advanced.vue'),
  'pagesmy/pages/setUp/honorRoll': () => import('./referral/honorRoll.vue'),
  'pagesmy/pages/other/messengerRule': () => import('./referral/messengerRule.vue'),
  'pagesmy/pages/other/recommend': () => import('./referral/recommend.vue'),
  'pagesmy/pages/other/messengerShare2': () => import('./referral/messengerShare2.vue'),
} satisfies FeatureRoutes
