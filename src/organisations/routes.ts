import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesSetting/pages/organizationAudit': () => import('./admin/review/organizationAudit.vue'),
  'pagesSetting/pages/organizationAdmin': () => import('./admin/administrators/organizationAdmin.vue'),
  'pagesSetting/pages/organizationMemberSg': () => import('./admin/administrators/organizationMemberSg.vue'),
  'pagesSetting/pages/organizationSelectSg': () => import('./admin/administrators/organizationSelectSg.vue'),
  'pagesSetting/pages/organizationHome': () => import('./admin/page/organizationHome.vue'),
  'pagesSetting/pages/organizationHomeDetail': () => import('./admin/page/organizationHomeDetail.vue'),
  'pagesSetting/pages/organizationHomeEdit': () => import('./admin/page/organizationHomeEdit.vue'),
  'pagesSetting/pages/organizationHomeWarehouses': () =>
    import('./admin/page/organizationHomeWarehouses.vue'),
  'pagesSetting/pages/organizationContentList': () => import('./admin/content/organizationContentList.vue'),
  'pagesSetting/pages/organizationContentEdit': () => import('./admin/content/organizationContentEdit.vue'),
  'pagesSetting/pages/warehousePeople': () => import('./admin/pavilion/warehousePeople.vue'),
  'pagesSetting/pages/warehouseBorrowSettings': () => import('./admin/pavilion/warehouseBorrowSettings.vue'),

  'pageshome/pages/other/organizationHome': () => import('./homepages/pavilion/organizationHome.vue'),
  'pageshome/pages/other/digitalLiteracy': () => import('./homepages/about/digitalLiteracy.vue'),
  'pageshome/pages/organize/home': () => import('./homepages/exclusive/home.vue'),
  'pageshome/pages/organize/borrowBooks': () => import('./homepages/exclusive/borrowBooks.vue'),
  'pageshome/pages/organize/contentList': () => import('./homepages/exclusive/contentList.vue'),
  'pageshome/pages/organize/cultureDetail': () => import('./homepages/exclusive/cultureDetail.vue'),
  'pageshome/pages/organize/link': () => import('./homepages/exclusive/link.vue'),

  'pagesmy/pages/other/organizationRun': () => import('./manage/organizationRun.vue'),
  'pagesmy/pages/other/organizationInformation': () => import('./manage/organizationInformation.vue'),
  'pagesmy/pages/other/organizationCreated2': () => import('./manage/organizationCreated2.vue'),
  'pagesmy/pages/other/organizationSet': () => import('./manage/organizationSet.vue'),
  'pagesmy/pages/other/originationLump': () => import('./manage/originationLump.vue'),
  'pagesmy/pages/other/organizationBorrowing': () => import('./manage/organizationBorrowing.vue'),

  'pagesmy/pages/other/organization': () => import('./mine/organization.vue'),
  'pagesmy/pages/other/organizationJoin': () => import('./mine/organizationJoin.vue'),
  'pagesmy/pages/other/organizationCreated': () => import('./mine/organizationCreated.vue'),
  'pagesmy/pages/other/newOrganizationHome': () => import('./mine/newOrganizationHome.vue'),

  'pagesmy/pages/other/organizationMember': () => import('./people/members/organizationMember.vue'),
  'pagesmy/pages/other/organizationMemberadd': () => import('./people/members/organizationMemberadd.vue'),
  'pagesmy/pages/other/organizationMemberdelete': () =>
    import('./people/members/organizationMemberdelete.vue'),
  'pagesmy/pages/other/organizationMembersh': () => import('./people/members/organizationMembersh.vue'),
  'pageshome/pages/other/organizationAuditlist': () => import('./people/members/organizationAuditlist.vue'),
  'pagesmy/pages/other/organizationAdmin': () => import('./people/admins/organizationAdmin.vue'),
  'pagesmy/pages/other/organizationMemberChange': () =>
    import('./people/admins/organizationMemberChange.vue'),
  'pagesmy/pages/other/organizationMemberadd2': () => import('./people/admins/organizationMemberadd2.vue'),
  'pagesmy/pages/other/organizationMemberSg': () => import('./people/admins/organizationMemberSg.vue'),
  'pagesmy/pages/other/organizationSelectSg': () => import('./people/admins/organizationSelectSg.vue'),
} satisfies FeatureRoutes
