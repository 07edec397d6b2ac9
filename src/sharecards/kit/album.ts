import {
  allows,
  explanations,
  gotoAppPermissionSetting,
  type Explanation,
} from '@/foundation/device/permission'
import { withPermission } from '@/foundation/device/withPermission'
import { accessStatus, requestPermission } from '@/phone/permissions'
import { savePicture } from '@/phone/pictures'
import { showModal, showToast } from '@/runtime/overlays'

// Each kind of card has its own words for saving. All resolve with true when the picture is in the album; after a
// permission is granted the user taps again.

export const pictureFailed = () => showToast('图片保存失败')

async function albumAllowed() {
  const status = await accessStatus('photoAdding')
  if (status !== undefined) return allows.photoAdding(status)
  return (await requestPermission('android.permission.WRITE_EXTERNAL_STORAGE').catch(() => '')) === 'granted'
}

export async function saveDialogCard(path: string) {
  return savePicture(
    path,
    () => showToast('图片保存成功', { icon: 'success' }),
    async () => {
      if (await albumAllowed()) pictureFailed()
      else void gotoAppPermissionSetting({ title: '提示', content: '此功能需要相册权限，请前往设置打开' })
    },
  )
}

const noAlbum = { title: '相册未权限', content: '无法获取相册权限，请前往设置打开' }

/** `explanation` is what Android shows once the permission is refused for good. */
export async function savePosterCard(path: string, explanation: Explanation = noAlbum) {
  return savePicture(
    path,
    () => showToast('保存到相册成功', { icon: 'success' }),
    async () => {
      if (!(await showModal({ title: '保存图片至相册', content: '需要获取您的相册权限，请确认授权' })))
        showToast('获取相册权限失败', { duration: 2000 })
      else if (await withPermission('saving', explanation)) showToast('请重新点击下载原图')
    },
  )
}

export interface PictureSaving {
  /** Tries a second time before it asks for the permission. */
  retry?: boolean
  /** Of the success toast. */
  duration?: number
  explanation?: Explanation
}

export async function savePictureCard(path: string, options: PictureSaving = {}) {
  const { retry = false, duration, explanation = explanations.album } = options
  let isSaved = false
  const saved = () => {
    isSaved = true
    showToast('图片保存成功', { icon: 'success', duration })
  }
  const askPermission = async () => {
    if (await withPermission('saving', explanation)) showToast('请重新点击保存到相册')
  }
  await savePicture(path, saved, () => (retry ? savePicture(path, saved, askPermission) : askPermission()))
  return isSaved
}
