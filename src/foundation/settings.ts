import { phoneSettings } from '@/phone/settings'

/**
 * Every address, account and key that the app needs from outside. Values come from the environment when the app
 * is built (`VITE_…`); without them the app works at a desk with the local server.
 */
const env = (import.meta.env ?? {}) as Record<string, string | undefined>
const here = globalThis.location?.origin ?? 'http://localhost'
const api = env.VITE_API || here
const list = (text = '') => text.split(',').filter(Boolean)

export const settings = {
  /** The server: app API, image service and static pictures. */
  api,
  /** The reading assistant's WebSocket. */
  socketApi: env.VITE_SOCKET_API || `${api.replace(/^http/, 'ws')}/ws/client`,
  /** Where the terms and the privacy policy are published. */
  agreementHost: env.VITE_AGREEMENT_HOST || api,
  /** Tells readers how to follow the official WeChat account. */
  officialAccountArticle: env.VITE_OFFICIAL_ACCOUNT_ARTICLE || `${api}/clause/account.html`,
  hotline: env.VITE_HOTLINE || '400-000-0000',
  defaultAvatarId: env.VITE_DEFAULT_AVATAR_ID || '',
  /** What the phone's abilities read for themselves, the app's id on the WeChat open platform among it. */
  ...phoneSettings,
  /** The app's merchant on the WeChat open platform, and the mini-program that shared cards open. */
  wechatMerchantId: env.VITE_WECHAT_MERCHANT_ID || '',
  miniProgramId: env.VITE_MINI_PROGRAM_ID || '',
  miniProgramWebAddress: env.VITE_MINI_PROGRAM_WEB_ADDRESS || api,
  /** Updates are installed only when they are signed with the key that belongs to this one (SPKI, Base64). */
  updatePublicKey: env.VITE_UPDATE_PUBLIC_KEY || '',
  /** A group-chat robot that hears of failed updates; empty means that no report is sent. */
  robotWebhook: env.VITE_ROBOT_WEBHOOK || '',
  robotMentions: list(env.VITE_ROBOT_MENTIONS),
  robotMentionedMobiles: list(env.VITE_ROBOT_MENTIONED_MOBILES),
}
