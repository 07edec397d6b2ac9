import {
  accessStatus,
  locationServicesOn,
  openAppSettings,
  openLocationSettings,
  requestPermission,
  type AccessKind,
  type AndroidPermission,
} from '@/phone/permissions'
import { setStorage } from '@/phone/storage'
import { showModal, showToast } from '@/runtime/overlays'
import { replacePage } from '@/runtime/pages'

/** Why the app asks, shown where the user has to change the settings by hand. */
export interface Explanation {
  title: string
  content: string
}

const usage = '以便为您提供扫码、图片上传、分享保存等功能'
export const explanations = {
  camera: { title: '“Pagora”申请调用您的相机权限', content: usage },
  album: { title: '“Pagora”申请调用您的相册存储权限', content: usage },
  phone: { title: '“Pagora”申请调用您的拨打权限', content: '以便为您提供拨打电话功能' },
} satisfies Record<string, Explanation>

/** How iOS numbers its authorisation statuses. */
const iosAccess = { notAsked: 0, restricted: 1, denied: 2, allowed: 3, someAllowed: 4 } as const

/** Which of them count as allowed. iOS itself asks on first use. */
export const allows: Record<AccessKind, (status: number) => boolean> = {
  location: (status) => status !== iosAccess.denied,
  camera: (status) => status === iosAccess.notAsked || status === iosAccess.allowed,
  photoLibrary: (status) => allows.camera(status) || status === iosAccess.someAllowed,
  photoAdding: (status) => status !== iosAccess.restricted && status !== iosAccess.denied,
}

/** Checks an iOS permission; a denied camera or photo library offers the settings. True on other systems. */
export async function judgeIosPermission(kind: AccessKind): Promise<boolean> {
  const status = await accessStatus(kind)
  if (status === undefined || allows[kind](status)) return true
  if (kind === 'camera') void gotoAppPermissionSetting(explanations.camera)
  if (kind === 'photoLibrary' || kind === 'photoAdding') void gotoAppPermissionSetting(explanations.album)
  return false
}

/** What `requestAndroidPermission` answers; `refused` holds for this time only. */
export const androidAnswers = { granted: 1, refused: 0, refusedForGood: -1 } as const

/** Lets Android ask the user, who is led to the settings after a refusal for good. Granted on other systems. */
export async function requestAndroidPermission(
  permission: AndroidPermission,
  explanation?: Explanation,
): Promise<1 | 0 | -1 | { code: unknown; message: string }> {
  try {
    const answer = await requestPermission(permission)
    if (answer === 'granted') return androidAnswers.granted
    if (answer === 'refused') return androidAnswers.refused
    void gotoAppPermissionSetting(explanation)
    return androidAnswers.refusedForGood
  } catch (error) {
    const { code, message = '' } = error as { code?: unknown; message?: string }
    return { code, message }
  }
}

/** Offers the app's own page in the system settings. */
export async function gotoAppPermissionSetting(explanation?: Explanation) {
  const { title = '定位服务未授权', content = '请开启定位服务授权以获取城市信息' } = explanation ?? {}
  if (await showModal({ title, content })) await openSettings()
}

/** Opens the app's own page in the system settings, or says what to do where that can't be opened. */
export async function openSettings(hint = '请在系统设置中允许相应权限后重试'): Promise<boolean> {
  const opened = await openAppSettings()
  if (!opened) showToast(hint)
  return opened
}

/** Whether the phone's location services are switched on. */
export const checkSystemEnableLocation = locationServicesOn

/**
 * Asks the user to turn on location services. With origin "home", declining opens the region picker. The `xitondinwei`
 * flag makes the page retry locating on return.
 */
export async function systemEnableLocation(origin?: 'home') {
  if ((await locationServicesOn()) && (await judgeIosPermission('location'))) return
  const agreed = await showModal({
    title: '“Pagora”申请调用您的位置权限',
    content: '以便为您推荐您附近的书阁',
  })
  if (agreed) {
    setStorage('xitondinwei', 1)
    await openLocationSettings()
  } else if (origin === 'home') {
    await replacePage('/pageshome/pages/cityPosition', { hasBack: false })
  }
}
