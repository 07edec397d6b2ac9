import { imageAddress } from '@/foundation/format/images'
import { time } from '@/foundation/format/dates'
import { postJson, success } from '@/foundation/request'
import { uploadCode } from '@/foundation/request/uploads'
import { getShareQRCode } from '@/foundation/share/shareCode'
import { removeLocalFile } from '@/phone/localFiles'
import { hideLoading, showLoading } from '@/runtime/overlays'
import { pictureFailed } from './album'

const pages = { signUp: 'pagesActivity/pages/activeDetail', signIn: 'pagesActivity/pages/activeSignIn' }

interface ActivityCode {
  qrcodeUrl: string
  /** The scene id under which the server keeps the code's parameters. */
  resLongDate: string
}

/**
 * Makes the code of an activity behind the overlay "绘制中...", which the card that draws the code ends. After a failure
 * the overlay is off and the user has been told.
 */
export async function getActiveQrcode(
  target: keyof typeof pages,
  activityId: string | number,
  inviterUserId = '',
): Promise<ActivityCode | undefined> {
  showLoading('绘制中...')
  const params = JSON.stringify({ activityId, inviterUserId })
  const reply = await postJson<string>('/client/applet/WechatApplet/saveShareQRCodeDateLongDay', { params })
  if (!success(reply)) return void hideLoading()
  const resLongDate = String(reply.data ?? '')
  const file = resLongDate && (await getShareQRCode(pages[target], resLongDate))
  const imageId = file && (await uploadCode(file))
  removeLocalFile(file)
  if (!imageId) return void pictureFailed()
  return { qrcodeUrl: imageAddress(imageId), resLongDate }
}

/** The day on which a code made today stops working. */
export function getExpireDate() {
  const day = new Date()
  day.setDate(day.getDate() + 30)
  return time(`${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()}`, 'day')
}
