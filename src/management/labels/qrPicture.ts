import { pictureIn } from '@/foundation/format/images'
import { getBase64 } from '@/foundation/request'

export const qrFailure = '二维码图片加载失败，请重试'

/** The server's QR code for a text, as a data address; undefined when no picture came. */
export async function qrPicture(content: string) {
  return pictureIn(await getBase64('/client/applet/QrCode/generateCode', { content }))
}
