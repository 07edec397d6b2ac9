let count = 0

/** The text of the code in a picture; undefined when none is found. */
export async function codeInImage(image: File) {
  // The reader throws if its element disappears while it works, so it gets one that no closing panel removes.
  const element = Object.assign(document.createElement('div'), { id: `desk-image-${++count}`, hidden: true })
  document.body.append(element)
  try {
    const { Html5Qrcode } = await import('html5-qrcode')
    return (await new Html5Qrcode(element.id, { verbose: false }).scanFileV2(image, false)).decodedText
  } catch {
    return undefined
  } finally {
    element.remove()
  }
}
