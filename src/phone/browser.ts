import { isNative } from './platform'

/** HarmonyOS runs the app in a compatibility layer from which WeChat can't be asked anything. */
export const isHarmony = () => /harmony|鸿蒙/i.test(navigator.userAgent)

/** Hands a web address to the system, which shows it in its browser or in the app that owns the link. */
export function openInBrowser(address: string) {
  if (isNative) location.href = address
  else open(address, '_blank', 'noopener')
}
