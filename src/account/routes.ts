import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pageshome/pages/loginRules/index': () => import('./agreementList.vue'),
  'pageshome/pages/loginRules/serviceAgreement': () => import('./serviceAgreement.vue'),
  'pageshome/pages/other/bindPhone': () => import('./bindPhone.vue'),
} satisfies FeatureRoutes
