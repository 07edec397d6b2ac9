import { parseTarget, type RoutePath } from '@/runtime/routeTable'

/** Where the app's own shares, cards and codes lead. A link from anywhere opens these pages and no others. */
export const sharedPages: readonly RoutePath[] = [
  'pages/index/index',
  'pages/index/login',
  'pagesActivity/pages/activeDetail',
  'pagesActivity/pages/activeSignIn',
  'pagesListening/listeningDetails',
  'pagesPoints/earnPoints/earnPoints',
  'pagesbookBasket/pages/settlement',
  'pagesbookBasket/pages/settlementBuyused',
  'pagesclock/pages/readClockDetails',
  'pageshome/pages/activity',
  'pageshome/pages/activity6',
  'pageshome/pages/activity7',
  'pageshome/pages/bookDetails',
  'pageshome/pages/bookReviewDetail',
  'pageshome/pages/findBooks',
  'pageshome/pages/listPage',
  'pageshome/pages/noteDetail',
  'pageshome/pages/organize/home',
  'pageshome/pages/other/digitalLiteracy',
  'pageshome/pages/other/organizationHome',
  'pageshome/pages/other/persionCenter',
  'pageshome/pages/searchEntry',
  'pagesknowledge/pages/appAbout',
  'pagesknowledge/pages/bookstoreApply',
  'pagesknowledge/pages/freeCenter',
  'pagesknowledge/pages/freeWaters',
  'pagesknowledge/pages/groupDetails',
  'pagesknowledge/pages/jointlyAdd',
  'pagesknowledge/pages/jointlyAddNew',
  'pagesknowledge/pages/jointlyAddsw',
  'pagesknowledge/pages/other/knowledgeDetail',
  'pagesknowledge/pages/other/pictureDetail',
  'pagesknowledge/pages/other/shuzhaiDetail',
  'pagesmy/pages/deposit/selfhelp',
  'pagesmy/pages/other/bookstoreDetail',
  'pagesmy/pages/other/checkDraw',
  'pagesmy/pages/other/shuDanDetail',
  'pagesmy/pages/other/warehouseNew',
  'pagesmy/pages/setUp/memberMyVip',
  'pagesmy/pages/setUp/memberVip',
  'pagesmy/pages/setUp/setUp',
  'pagesshare/pages/index',
  'pagesstudy/pages/home',
  'pagesstudy/pages/productDetail',
]

/**
 * These state something by merely being opened: a result, an amount, who is writing. Only the app itself opens them.
 */
const innerPages: readonly RoutePath[] = [
  'pagesActivity/pages/activeSignResult',
  'pagesPoints/spendPoints/submitOrderResult',
  'pagesPoints/spendPoints/submitOrderResultTemp',
  'pagesbookBasket/pages/paySuccess',
  'pagesbookBasket/pages/paySuccessGroup',
  'pagesbookBasket/pages/paySuccessNew',
  'pagescollection/pages/bookCollectionResult',
  'pageshome/pages/donateSucess',
  'pageshome/pages/homeTitleResult',
  'pageshome/pages/loginRules/serviceAgreement',
  'pageshome/pages/other/bindPhone',
  'pagesmy/pages/deposit/returnFinish',
  'pagesmy/pages/deposit/returnSuccess',
  'pagesmy/pages/other/cardVoucherMa',
  'pagesmy/pages/other/checkPaySuccess',
  'pagesmy/pages/other/organizationSelectSg',
  'pagesmy/pages/other/paySuccess',
  'pagesmy/pages/other/paySuccessAddtime',
  'pagesmy/pages/other/returnBookResualt',
  'pagesmy/pages/other/userConfirmOrderSelfTakeFinish',
  'pagesshare/pages/paySuccessShare',
  'pagesshare/pages/shareOrderRetrieveResult',
  'pagesshare/pages/shareSubmit',
  'pagesstudy/pages/payResult',
  'pagesstudy/pages/tradeChat',
]

/** The pages of keepers and administrators act on the people and books that their query names. */
const offices = /^pages(management|Setting)\//

/** In these keys the app's pages tell each other a person, a name, an amount or a state, and believe it. */
export const believedKeys: readonly string[] = [
  'can',
  'canvasInfo',
  'chuandata',
  'company',
  'imageId',
  'imageSrc',
  'item',
  'level',
  'point',
  'returnData',
  'shareTime',
  'status',
  'thisReadTime',
  'userName',
  'vipStatus',
]

/** Whether an address in an article or a banner opens. They may name any page that readers use. */
export function opensFromContent(address: string) {
  const { route, query } = parseTarget(address)
  // The login's query names the page that follows it.
  if (route === 'pages/index/login' && 'url' in query) return false
  return !offices.test(route) && !innerPages.includes(route) && !believedKeys.some((key) => key in query)
}

/** Whether an address opens that a stranger may have written: a link, or one in generated text. */
export const opensFromLink = (address: string) =>
  sharedPages.includes(parseTarget(address).route) && opensFromContent(address)
