import { removeLocalFile } from '@/phone/localFiles'
import { saveDataPicture } from '@/phone/pictures'
import { getStorage } from '@/phone/storage'
import { showToast } from '@/runtime/overlays'
import { envVersion } from './appShare'
import { dataAddress } from '../format/images'
import { getliu } from '../request'
import { store } from '../store'

/** The page at which invited friends arrive. */
export const invitationPage = 'pages/index/index'

/**
 * Fetches the mini-program code that opens `page` with `scene` (at most 32 characters) into a local file, which the
 * caller removes. `look` holds further fields of the request, such as `width`.
 */
export async function getShareQRCode(page: string, scene: string, look: object = {}) {
  const fields = { page, scene, env_version: envVersion(), ...look }
  const code = await getliu('/client/WechatApplet/getShareQRCode', fields)
  return code && saveImgFile(dataAddress(code, 'image/jpg'))
}

async function saveImgFile(picture: string) {
  const path = await saveDataPicture(picture, `${Date.now()}.png`)
  if (!path) showToast('图片保存失败')
  return path
}

export const ownShareBookNo = () => getStorage('userMessage')?.shareBookNo ?? ''

/** Whose invitation code `AppfilePathf` holds, or is about to hold. */
let held: { shareBookNo: string; path: Promise<string | undefined> } | undefined

/** The file of the user's invitation code, fetched when `AppfilePathf` doesn't hold it. None for a visitor. */
export async function appscrope(): Promise<string | undefined> {
  const shareBookNo = ownShareBookNo()
  if (held && held.shareBookNo !== shareBookNo) forgetInvitationCode()
  if (!shareBookNo) return
  const own = (held ??= { shareBookNo, path: getShareQRCode(invitationPage, `${shareBookNo}state0`) })
  const path = await own.path
  // The user may have changed while the code was on its way.
  if (held !== own) return
  if (path) store.setValue('AppfilePathf', path)
  else held = undefined
  return path
}

/** Call whenever the user changes (login, log-out, deletion), or invitations are credited to the previous one. */
export function forgetInvitationCode() {
  void held?.path.then(removeLocalFile)
  held = undefined
  store.setValue('AppfilePathf', '')
}
