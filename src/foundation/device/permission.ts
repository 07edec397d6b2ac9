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
import { replacePage, topPage } from '@/runtime/pages'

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

/** Which iOS authorisation statuses count as allowed. 0 is "not determined": iOS prompts on first use. */
const allows: Record<AccessKind, (status: number) => boolean> = {
  location: (status) => status !== 2,
  camera: (status) => status === 0 || status === 3,
  // 4 is limited access to selected photos.
  photoLibrary: (status) => status === 0 || status === 3 || status === 4,
  photoAdding: (status) => status !== 1 && status !== 2,
}

/** Checks an iOS permission; a denied camera or photo library offers the settings. True on other systems. */
export async function judgeIosPermission(kind: AccessKind): Promise<boolean> {
  const status = await accessStatus(kind)
  if (status === undefined || allows[kind](status)) return true
  if (kind === 'camera') void gotoAppPermissionSetting(explanations.camera)
  if (kind === 'photoLibrary' || kind === 'photoAdding') void gotoAppPermissionSetting(explanations.album)
  return false
}

/**
 * Lets Android ask the user: 1 granted, 0 refused this time, -1 refused for good, which leads to the settings.
 * 1 on other systems.
 */
export async function requestAndroidPermission(
  permission: AndroidPermission,
  explanation?: Explanation,
): Promise<1 | 0 | -1 | { code: unknown; message: string }> {
  try {
    const answer = await requestPermission(permission)
    if (answer === 'granted') return 1
    if (answer === 'refused') return 0
    void gotoAppPermissionSetting(explanation)
    return -1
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
  const page = topPage()
  const agreed = await showModal({
    title: '“Pagora”申请调用您的位置权限',
    content: '以便为您推荐您附近的书阁',
  })
  if (agreed) {
    setStorage('xitondinwei', 1)
    await openLocationSettings()
  } else if (origin === 'home' && topPage() === page) {
    await replacePage('/pageshome/pages/cityPosition', { hasBack: false })
  }
}
