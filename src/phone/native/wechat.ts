import { CapacitorWechat as plugin } from '@capgo/capacitor-wechat'
import { watch } from 'vue'
import { appInFront } from '@/runtime/appEvents'
import { phoneSettings } from '../settings'

const { wechatAppId: appId, universalLink } = phoneSettings

let registration: Promise<void> | undefined

/** At the first use, not when this file is loaded: WeChat's SDK may not run before the user has agreed. */
function register() {
  if (!appId) return Promise.reject(new Error('不支持微信登录'))
  return (registration ??= plugin.initialize({ appId, universalLink }))
}

/** WeChat answers only through its own way back, not when the user switches apps. */
export class NoAnswer extends Error {}

/** An answer arrives about when the app returns to the foreground. */
const answerDelay = 3000

/** Calls the plugin once the app is registered with WeChat; rejects with `NoAnswer` instead of waiting for ever. */
export async function askWechat<T>(ask: (wechat: typeof plugin) => Promise<T>): Promise<T> {
  await register()
  let stop: (() => void) | undefined
  const silence = new Promise<never>((_, reject) => {
    stop = watch(appInFront, (inFront, _before, onCleanup) => {
      if (!inFront) return
      const timer = setTimeout(() => reject(new NoAnswer()), answerDelay)
      onCleanup(() => clearTimeout(timer))
    })
  })
  return Promise.race([ask(plugin), silence]).finally(stop)
}

export async function isWechatInstalled(): Promise<boolean> {
  try {
    await register().catch(() => undefined)
    return (await plugin.isInstalled()).installed
  } catch {
    return false
  }
}

/** The message of a cancellation depends on the phone's language. */
export const isCancel = (error: unknown) =>
  error instanceof NoAnswer || /cancel|取消/i.test((error as Error).message)
