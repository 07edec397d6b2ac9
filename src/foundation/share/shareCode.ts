import { saveDataPicture } from '@/phone/pictures'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { envVersion } from './appShare'
import { dataAddress } from '../format/images'
import { getliu } from '../request'
import { store } from '../store'
import type { LoginRecord } from '../records/user'

/** Fetches the code through which others come to the app as the user's guests; posters draw it. */
export async function appscrope() {
  const { shareBookNo } = getStorage<LoginRecord>('userMessage') ?? {}
  if (!shareBookNo) return
  const code = await getliu('/client/WechatApplet/getShareQRCode', {
    page: 'pages/index/index',
    scene: `${shareBookNo}state0`,
    env_version: envVersion(),
  })
  if (code) await saveImgFile(dataAddress(code, 'image/jpg'))
}

/** Keeps a picture that came as a data address as the user's share code. */
export async function saveImgFile(picture: string) {
  const path = await saveDataPicture(picture, `${Date.now()}.png`)
  if (path) store.setValue('AppfilePathf', path)
  else showToast('图片保存失败')
}
