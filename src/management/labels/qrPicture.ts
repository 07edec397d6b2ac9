import { dataAddress } from '@/foundation/format/images'
import { getBase64 } from '@/foundation/request'

/** PNG, JPEG, GIF and BMP. A refusal comes with status 200 too, as JSON. */
const signatures = [
  [0x89, 0x50, 0x4e, 0x47],
  [0xff, 0xd8, 0xff],
  [0x47, 0x49, 0x46],
  [0x42, 0x4d],
]

export const qrFailure = '二维码图片加载失败，请重试'

/** Bytes as a data address; undefined when they are no picture. */
export function pictureIn(received?: ArrayBuffer, type?: string) {
  const bytes = new Uint8Array(received ?? [])
  const isImage = signatures.some((signature) => signature.every((byte, at) => bytes[at] === byte))
  return isImage ? dataAddress(bytes, type) : undefined
}

/** The server's QR code for a text, as a data address; undefined when no picture came. */
export async function qrPicture(content: string) {
  return pictureIn(await getBase64('/client/applet/QrCode/generateCode', { content }))
}
