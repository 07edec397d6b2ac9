import { isGranted, openAppSettings, type AndroidPermission } from '@/phone/permissions'
import { platform } from '@/phone/platform'
import { showModal } from '@/runtime/overlays'

const sure = '请您确认授权，否则无法使用该功能'

/** Permission rationales on Android: before the system prompt, and when sending the user to the settings. */
const texts = {
  'android.permission.ACCESS_FINE_LOCATION': {
    title: '定位权限说明',
    content: `获取地理位置查找当地书阁，${sure}`,
    manual: '获取定位权限失败，请手动打开授权或检查系统定位开关',
  },
  'android.permission.READ_EXTERNAL_STORAGE': {
    title: '相册权限说明',
    content: `您提供的图片将被用来创建书单，创作，笔记，随拍等功能，${sure}`,
    manual: '获取相册权限失败，请手动打开授权',
  },
  'android.permission.CAMERA': {
    title: '拍摄权限说明',
    content: `可以使用摄像头拍摄图书条码，扫码，个人头像等功能，${sure}`,
    manual: '获取拍摄权限失败，请手动打开授权',
  },
  'android.permission.CALL_PHONE': {
    title: '拨打电话权限说明',
    content: `便于您使用该功能拨打客服电话，${sure}`,
    manual: '获取拨打电话权限失败，请手动打开授权',
  },
} satisfies Partial<Record<AndroidPermission, object>>

export type ExplainedPermission = keyof typeof texts

/** Shows the rationale for a permission. False if the user declines. */
export async function showAuthTipModal(permission: ExplainedPermission): Promise<boolean> {
  if (await isGranted(permission)) return true
  const { title, content } = texts[permission]
  return showModal({ title, content })
}

/** Offers the settings where the permission can still be given by hand. */
export async function showManualAuth(permission: ExplainedPermission): Promise<true | void> {
  if (platform !== 'android') return true
  const agreed = await showModal({ title: '提示', content: texts[permission].manual, confirmText: '去设置' })
  if (agreed) await openAppSettings()
}
