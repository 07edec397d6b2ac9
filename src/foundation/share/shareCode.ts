import { saveDataPicture } from '@/phone/pictures'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { envVersion } from './appShare'
import { dataAddress } from '../format/images'
import { getliu } from '../request'
import { store } from '../store'

/** Fetches the user's invitation QR code, which share posters include. */
export async function appscrope() {
  const { shareBookNo } = getStorage('userMessage') ?? {}
  if (!shareBookNo) return
  const code = await getliu('/client/WechatApplet/getShareQRCode', {
    page: 'pages/index/index',
    scene: `${shareBookNo}state0`,
    env_version: envVersion(),
  })
  if (code) await saveImgFile(dataAddress(code, 'image/jpg'))
}

/** Saves a data URL as the local file of the user's invitation code. */
export async function saveImgFile(picture: string) {
  const path = await saveDataPicture(picture, `${Date.now()}.png`)
  if (path) store.setValue('AppfilePathf', path)
  else showToast('图片保存失败')
}
