import type { FeatureRoutes } from '@/runtime/routeTable'

export default {
  'pagesmanagement/monitoring/monitoringList': () => import('./cameras/monitoringList.vue'),
  'pagesmanagement/monitoring/monitoringCreate': () => import('./cameras/monitoringCreate.vue'),
  'pagesmanagement/monitoring/monitoringNetwork': () => import('./cameras/monitoringNetwork.vue'),
  'pagesmanagement/monitoring/monitoringSetting': () => import('./cameras/monitoringSetting.vue'),
  'pagesmanagement/monitoring/monitoringDetails': () => import('./cameras/monitoringDetails.vue'),

  'pagesmanagement/pages/helpCenter': () => import('./help/helpCenter.vue'),
  'pagesmanagement/pages/videoPlay': () => import('./help/videoPlay.vue'),

  'pagesmanagement/pages/managementHome': () => import('./home/managementHome.vue'),
  'pagesmanagement/pages/myBookStore': () => import('./home/myBookStore.vue'),
  'pagesmanagement/warehouseSetting/warehouseSetting': () => import('./home/settings/warehouseSetting.vue'),
  'pagesmanagement/warehouseSetting/paramsTypeIn': () => import('./home/settings/paramsTypeIn.vue'),
  'pagesmanagement/warehouseSetting/warehouseDetail': () => import('./home/profile/warehouseDetail.vue'),
  'pagesmanagement/warehouseSetting/warehouseUpdate': () => import('./home/profile/warehouseUpdate.vue'),

  'pagesmanagement/pages/printLabel': () => import('./labels/printLabel.vue'),

  'pagesmanagement/shelfManagement/shelfManagement': () => import('./shelves/layout/shelfManagement.vue'),
  // Shelves are set up on the same page.
  'pagesmanagement/shelfManagement/setShelf': () => import('./shelves/layout/shelfManagement.vue'),
  'pagesmanagement/bookManagement/bookManagement': () => import('./shelves/books/bookManagement.vue'),
  'pagesmanagement/bookManagement/chooseBook': () => import('./shelves/books/chooseBook.vue'),
  'pagesmanagement/bookManagement/shelfDetail': () => import('./shelves/books/shelfDetail.vue'),
  'pagesmanagement/takeoff/pages/bookTakeoff': () => import('./shelves/books/bookTakeoff.vue'),
  'pagesmanagement/bookManagement/changeShelf': () => import('./shelves/moving/changeShelf.vue'),
  'pagesmanagement/bookManagement/scanMovebook': () => import('./shelves/moving/scanMovebook.vue'),
  'pagesmanagement/bookManagement/inputShelf': () => import('./shelves/found/inputShelf.vue'),
  'pagesmanagement/bookManagement/scanShelf': () => import('./shelves/found/scanShelf.vue'),

  'pagesmanagement/pages/operationalData': () => import('./statistics/operationalData.vue'),

  'pagesmanagement/pages/premierCode': () => import('./vipDiscount/premierCode.vue'),

  'pagesmanagement/shareVerification/shareVerificationList': () =>
    import('./intake/orders/shareVerificationList.vue'),
  'pagesmanagement/shareVerification/sharebook': () => import('./intake/orders/sharebook.vue'),
  'pagesmanagement/shareAdd/shareAdd': () => import('./intake/orders/create/shareAdd.vue'),
  'pagesmanagement/shareAdd/successResult': () => import('./intake/orders/create/successResult.vue'),
  'pagesmanagement/shareAdd/selfhelprule': () => import('./intake/orders/guides/selfhelprule.vue'),
  'pagesmanagement/shareAdd/photoResultProcess': () =>
    import('./intake/orders/guides/photoResultProcess.vue'),
  'pagesmanagement/shareAdd/photoResultTips': () => import('./intake/orders/guides/photoResultTips.vue'),

  'pagesmanagement/shareVerification/shareVerificationDetail': () =>
    import('./intake/verify/shareVerificationDetail.vue'),
  'pagesmanagement/shareVerification/verificationCheck': () =>
    import('./intake/verify/verificationCheck.vue'),

  'pagesmanagement/returnBook/ReturnBook': () => import('./operations/loans/ReturnBook.vue'),
  'pagesmanagement/bookLoan/bookLoanList': () => import('./operations/loans/bookLoanList.vue'),
  'pagesmanagement/bookLoan/bookLoanDetails': () => import('./operations/loans/bookLoanDetails.vue'),

  'pagesmanagement/bookMatching/BookMatching': () => import('./operations/picking/BookMatching.vue'),
  'pagesmanagement/bookMatching/BookMatchingDetail': () =>
    import('./operations/picking/BookMatchingDetail.vue'),
  'pagesmanagement/bookMatching/BookMatchrun': () => import('./operations/picking/BookMatchrun.vue'),
  'pagesmanagement/bookMatching/BookMatchResult': () => import('./operations/picking/BookMatchResult.vue'),

  'pagesmanagement/returnBook/ReturnBookDetail': () =>
    import('./operations/returnCheck/ReturnBookDetail.vue'),
  'pagesmanagement/returnBook/ReturnBookHeyan': () => import('./operations/returnCheck/ReturnBookHeyan.vue'),
  'pagesmanagement/returnBook/ReturnBookHeyan2': () =>
    import('./operations/returnCheck/ReturnBookHeyan2.vue'),
  'pagesmanagement/returnBook/ReturnBookMore': () => import('./operations/returnCheck/ReturnBookMore.vue'),
  'pagesmanagement/returnBook/ReturnBookMoreHeyan': () =>
    import('./operations/returnCheck/ReturnBookMoreHeyan.vue'),

  'pagesmanagement/pages/loanRecord': () => import('./operations/storeLoans/loanRecord.vue'),

  'pagesmanagement/sendBooks/HomeBooks': () => import('./operations/transfers/HomeBooks.vue'),
  'pagesmanagement/sendBooks/BooksDetails': () => import('./operations/transfers/BooksDetails.vue'),

  'pagesmanagement/bookLoan/secondOrderList': () => import('./operations/usedOrders/secondOrderList.vue'),
  'pagesmanagement/bookLoan/secondOrderDetails': () =>
    import('./operations/usedOrders/secondOrderDetails.vue'),

  'pagesmanagement/smartLock/lockList': () => import('./shelves/locks/lockList.vue'),
  'pagesmanagement/smartLock/lockAdd': () => import('./shelves/locks/lockAdd.vue'),
  'pagesmanagement/smartLock/lockDetail': () => import('./shelves/locks/lockDetail.vue'),
  'pagesmanagement/smartLock/deviceBinding': () => import('./shelves/locks/deviceBinding.vue'),
  'pagesmanagement/smartLock/installDraw': () => import('./shelves/locks/installDraw.vue'),
  'pagesmanagement/pages/openManagement': () => import('./shelves/locks/openManagement.vue'),

  'pagesmanagement/shareShelf/shareShelfList': () => import('./shelves/shelving/shareShelfList.vue'),
  'pagesmanagement/shareShelf/shelfPages': () => import('./shelves/shelving/shelfPages.vue'),
  'pagesmanagement/shareAdd/availableBook': () => import('./shelves/shelving/availableBook.vue'),
  'pagesmanagement/returnBook/ReturnBookGround': () => import('./shelves/shelving/ReturnBookGround.vue'),

  'pagesmanagement/inventory/inventoryRecord': () => import('./shelves/stockTaking/inventoryRecord.vue'),
  'pagesmanagement/inventory/inventoryReport': () => import('./shelves/stockTaking/inventoryReport.vue'),
  'pagesmanagement/inventory/inventoryBook': () => import('./shelves/stockTaking/inventoryBook.vue'),
  'pagesmanagement/inventory/inventoryDetail': () => import('./shelves/stockTaking/inventoryDetail.vue'),
} satisfies FeatureRoutes
