import { version as packageVersion } from '../../package.json'
import { isNative, platform, type Platform } from './platform'
import { getStorage } from './storage'

interface SystemInfo {
  platform: Platform
  /** As the maker names it: "iPhone15,2", "Pixel 7". */
  model: string
  /** Name and version: "iOS 17.4", "Android 14". */
  system: string
  statusBarHeight: number
  windowWidth: number
  windowHeight: number
  safeAreaBottom: number
  appVersion: string
}

/** At a desk the storage key `deskPlatform` ("ios" or "android") lets the browser pass for a phone. */
const deskPhones: Partial<Record<Platform, [model: string, system: string]>> = {
  ios: ['iPhone15,2', 'iOS 17.4'],
  android: ['Pixel 7', 'Android 14'],
}

const device = deskDevice()

function deskDevice(): Pick<SystemInfo, 'platform' | 'model' | 'system' | 'appVersion'> {
  const pretended = isNative ? platform : getStorage('deskPlatform')
  const [model, system] = (pretended && deskPhones[pretended]) || ['Browser', 'Web']
  return {
    platform: pretended && deskPhones[pretended] ? pretended : 'web',
    model,
    system,
    appVersion: packageVersion,
  }
}

/** The phone's maker in lower case, such as "huawei"; empty at a desk. */
export async function deviceBrand() {
  if (!isNative) return ''
  const { Device } = await import('@capacitor/device')
  return (await Device.getInfo()).manufacturer.toLowerCase()
}

/** Asks the phone what it is; wait for it before the first page opens. */
export async function prepareSystem() {
  if (!isNative) return
  const { Device } = await import('@capacitor/device')
  const { model, osVersion } = await Device.getInfo()
  device.model = model
  device.system = `${platform === 'ios' ? 'iOS' : 'Android'} ${osVersion}`
}

let probe: HTMLElement | undefined

/** An unseen element as wide as the inset at the bottom of the screen, and as high as the one at its top. */
function insets() {
  if (probe?.isConnected) return probe
  probe = document.createElement('div')
  probe.style.cssText =
    'position:fixed;visibility:hidden;width:env(safe-area-inset-bottom,0px);height:env(safe-area-inset-top,0px)'
  document.body.append(probe)
  return probe
}

/** Sizes in pixels; those of the window are the sizes of the app's own column. */
export function systemInfo(): SystemInfo {
  const { width: safeAreaBottom, height: statusBarHeight } = insets().getBoundingClientRect()
  const column = document.getElementById('app')?.getBoundingClientRect()
  return {
    ...device,
    statusBarHeight,
    windowWidth: column?.width || innerWidth,
    windowHeight: column?.height || innerHeight,
    safeAreaBottom,
  }
}

/** Hears when the phone reports other insets, which some do only after the start. */
export const onInsetsChange = (work: () => void) => new ResizeObserver(work).observe(insets())

export const isWechatInstalled = async (): Promise<boolean> =>
  !isNative || (await import('./native/wechat')).isWechatInstalled()

/** Keeps the screen lit, for example while a code is shown to a scanner. */
export async function keepAwake(on: boolean) {
  try {
    const { KeepAwake } = await import('@capacitor-community/keep-awake')
    await (on ? KeepAwake.keepAwake() : KeepAwake.allowSleep())
  } catch {
    // Best effort: without it the screen just dims as usual.
  }
}

export async function vibrate() {
  if (!isNative) return void navigator.vibrate?.(30)
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}

/** Resolves when the vibration is over. */
export async function vibrateLong() {
  const duration = 400
  if (isNative) await (await import('@capacitor/haptics')).Haptics.vibrate({ duration })
  else navigator.vibrate?.(duration)
  await new Promise((resolve) => setTimeout(resolve, duration))
}
