let count = 0

/** The reader for all kinds of code misses about one clean QR code in ten, so those get a second try. */
async function qrCodeIn(image: File) {
  try {
    const [{ decodeQR }, picture] = await Promise.all([import('qr/decode.js'), createImageBitmap(image)])
    const { width, height } = picture
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d')!
    context.drawImage(picture, 0, 0)
    return decodeQR({ width, height, data: context.getImageData(0, 0, width, height).data })
  } catch {
    return undefined
  }
}

/** The text of the code in a picture; undefined when none is found. */
export async function codeInImage(image: File) {
  // The reader throws if its element disappears while it works, so it gets one that no closing panel removes.
  const element = Object.assign(document.createElement('div'), { id: `desk-image-${++count}`, hidden: true })
  document.body.append(element)
  try {
    const { Html5Qrcode } = await import('html5-qrcode')
    return (await new Html5Qrcode(element.id, { verbose: false }).scanFileV2(image, false)).decodedText
  } catch {
    return await qrCodeIn(image)
  } finally {
    element.remove()
  }
}
