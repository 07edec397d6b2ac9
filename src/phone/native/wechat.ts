import { CapacitorWechat as plugin } from '@capgo/capacitor-wechat'
import { phoneSettings } from '../settings'

const { wechatAppId: appId, universalLink } = phoneSettings

const known = appId
  ? plugin.initialize({ appId, universalLink })
  : Promise.reject(new Error('不支持微信登录'))
known.catch(() => undefined)

/** Calls the plugin once the app is registered with WeChat. */
export async function askWechat<T>(ask: (wechat: typeof plugin) => Promise<T>): Promise<T> {
  await known
  return ask(plugin)
}

export async function isWechatInstalled(): Promise<boolean> {
  try {
    return (await plugin.isInstalled()).installed
  } catch {
    return false
  }
}

/** The message of a cancellation depends on the phone's language. */
export const isCancel = (error: unknown) => /cancel|取消/i.test((error as Error).message)
