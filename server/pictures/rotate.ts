/** Width and height of a PNG or JPEG file. */
export function sizeOf(image: Buffer): [width: number, height: number] | undefined {
  if (image.readUInt32BE(0) === 0x89504e47) return [image.readUInt32BE(16), image.readUInt32BE(20)]
  if (image.readUInt16BE(0) !== 0xffd8) return
  let place = 2
  while (place + 9 < image.length) {
    const marker = image.readUInt16BE(place)
    // These markers open a frame header with the size in it; the three left out share the range
    // but hold tables or are reserved.
    const frame = marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker)
    // JPEG stores the height before the width.
    if (frame) return [image.readUInt16BE(place + 7), image.readUInt16BE(place + 5)]
    // A segment's length counts itself but not its two-byte marker.
    place += 2 + image.readUInt16BE(place + 2)
  }
}

/** The picture turned to the right, wrapped in a drawing. */
export function rotated(image: Buffer, type: string) {
  // An unreadable size gives undefined. Width and height change places in the outer drawing.
  const [width, height] = sizeOf(image) ?? []
  if (!width || !height) return
  const source = `data:${type};base64,${image.toString('base64')}`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${height}" height="${width}"><image href="${source}" width="${width}" height="${height}" transform="translate(${height} 0) rotate(90)"/></svg>`
}
