/** What the phone's abilities need from outside, given when the app is built. */
const env = (import.meta.env ?? {}) as Record<string, string | undefined>

export const phoneSettings = {
  wechatAppId: env.VITE_WECHAT_APP_ID || '',
  /** The address through which WeChat comes back to the app on iOS. */
  universalLink: env.VITE_UNIVERSAL_LINK || '',
  /** A map service's page for picking a place, with its key; without it places are chosen from a list. */
  mapPicker: env.VITE_MAP_PICKER || '',
}
