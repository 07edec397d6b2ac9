import { phoneSettings } from '@/phone/settings'
import { samples } from './samples'

/**
 * Every address, account and key that the app needs from outside. Values come from the environment when the app
 * is built (`VITE_…`); without them the app works at a desk with the local server.
 */
const env = (import.meta.env ?? {}) as Record<string, string | undefined>
const here = globalThis.location?.origin ?? 'http://localhost'
const api = (env.VITE_API || here).replace(/\/$/, '')
const list = (text = '') => text.split(',').filter(Boolean)

export const settings = {
  /** The server: app API, image service and static pictures. */
  api,
  /** The reading assistant's WebSocket. */
  socketApi: env.VITE_SOCKET_API || `${api.replace(/^http/, 'ws')}/ws/client`,
  /** By this text in its code a copy's label is known; empty for the host of `api`. */
  labelMark: env.VITE_LABEL_MARK || '',
  /** Where the terms and the privacy policy are published. */
  agreementHost: env.VITE_AGREEMENT_HOST || api,
  /** Tells readers how to follow the official WeChat account. */
  officialAccountArticle: env.VITE_OFFICIAL_ACCOUNT_ARTICLE || api + samples.VITE_OFFICIAL_ACCOUNT_ARTICLE,
  /** The map's tiles in GCJ-02, with {z}, {x} and {y}. Only the local server draws its own. */
  mapTiles: env.VITE_MAP_TILES || api + samples.VITE_MAP_TILES,
  membershipAgreement: env.VITE_MEMBERSHIP_AGREEMENT || api + samples.VITE_MEMBERSHIP_AGREEMENT,
  /** Tells which feedback earns a reading coupon. */
  feedbackRewardArticle: env.VITE_FEEDBACK_REWARD_ARTICLE || api + samples.VITE_FEEDBACK_REWARD_ARTICLE,
  /** The link of the customer-service chat in WeChat. */
  customerServiceLink: env.VITE_CUSTOMER_SERVICE_LINK || api + samples.VITE_CUSTOMER_SERVICE_LINK,
  hotline: env.VITE_HOTLINE || samples.VITE_HOTLINE,
  /** Where partner shops buy the label printer. */
  labelPrinterLink: env.VITE_LABEL_PRINTER_LINK || api + samples.VITE_LABEL_PRINTER_LINK,
  /** Party A of the cooperation agreement. */
  companyName: env.VITE_COMPANY_NAME || 'Quenmark',
  companyRepresentative: env.VITE_COMPANY_REPRESENTATIVE || samples.VITE_COMPANY_REPRESENTATIVE,
  companyAddress: env.VITE_COMPANY_ADDRESS || samples.VITE_COMPANY_ADDRESS,
  /** The agreement's shares ("40%,…") of sharer, shelver, verifier, manager and platform. */
  lendingShares: list(env.VITE_LENDING_SHARES),
  resaleShares: list(env.VITE_RESALE_SHARES),
  /** Picture addresses of the three recommended procurement lists. */
  recommendedListCovers: list(env.VITE_RECOMMENDED_LIST_COVERS),
  /** The account that receives bank transfers for reading cards. */
  payeeAccountName: env.VITE_PAYEE_ACCOUNT_NAME || samples.VITE_PAYEE_ACCOUNT_NAME,
  payeeAccountNumber: env.VITE_PAYEE_ACCOUNT_NUMBER || samples.VITE_PAYEE_ACCOUNT_NUMBER,
  payeeBankBranch: env.VITE_PAYEE_BANK_BRANCH || samples.VITE_PAYEE_BANK_BRANCH,
  /** Where goods coupons are exchanged. */
  goodsCouponPlace: env.VITE_GOODS_COUPON_PLACE || samples.VITE_GOODS_COUPON_PLACE,
  defaultAvatarId: env.VITE_DEFAULT_AVATAR_ID || '',
  /** The picture that shows how pavilion 013 takes its books back; without it the usual guide is shown. */
  ownReturnGuide: env.VITE_OWN_RETURN_GUIDE || '',
  /** Image ids for the sample pages. */
  samplePictures: list(env.VITE_SAMPLE_PICTURES || 'scene-1,scene-2,scene-3,scene-4'),
  /** What the phone's abilities read for themselves, the app's id on the WeChat open platform among it. */
  ...phoneSettings,
  /** The app's merchant on the WeChat open platform, and the mini-program that shared cards open. */
  wechatMerchantId: env.VITE_WECHAT_MERCHANT_ID || '',
  miniProgramId: env.VITE_MINI_PROGRAM_ID || '',
  miniProgramWebAddress: env.VITE_MINI_PROGRAM_WEB_ADDRESS || api,
  /** The camera cloud, or a relay that adds the secret itself and so keeps it off the phones. */
  cameraCloudHost: env.VITE_CAMERA_CLOUD_HOST || api,
  cameraAppKey: env.VITE_CAMERA_APP_KEY || '',
  cameraAppSecret: env.VITE_CAMERA_APP_SECRET || '',
  /** The maker's web address, with which the QR code on some cameras begins. */
  cameraMakerAddress: env.VITE_CAMERA_MAKER_ADDRESS || 'www.cam.test',
  /** Updates are installed only when they are signed with the key that belongs to this one (SPKI, Base64). */
  updatePublicKey: env.VITE_UPDATE_PUBLIC_KEY || '',
  /** A group-chat robot that hears of failed updates; empty means that no report is sent. */
  robotWebhook: env.VITE_ROBOT_WEBHOOK || '',
  robotMentions: list(env.VITE_ROBOT_MENTIONS),
  robotMentionedMobiles: list(env.VITE_ROBOT_MENTIONED_MOBILES),
}
