/*
 * Builds a WebM file byte by byte, without a video encoder. Each picture is fitted onto a canvas,
 * encoded as WebP and stripped to its VP8 frame, which becomes a cluster of its own. Elements are
 * nested from the inside out, because a parent's length is known only once its content is
 * complete.
 */
import { createCanvas, loadImage } from '@napi-rs/canvas'

const [width, height] = [640, 360]
const secondsPerPicture = 2

/** A WebM element: its id, its length in eight bytes, its content. */
function element(id: string, ...parts: (Buffer | string | number)[]) {
  // Numbers take three bytes, high one first: 640 becomes 00 02 80. They must stay below
  // 16,777,216.
  const content = Buffer.concat(
    parts.map((part) =>
      typeof part === 'number' ? Buffer.from([part >> 16, part >> 8, part]) : Buffer.from(part),
    ),
  )
  const length = Buffer.from([1, 0, 0, 0, 0, 0, 0, 0])
  length.writeUInt32BE(content.length, 4)
  return Buffer.concat([Buffer.from(id, 'hex'), length, content])
}

/** A lossy WebP picture holds one VP8 key frame. */
async function keyFrame(picture: Buffer) {
  const canvas = createCanvas(width, height)
  const image = await loadImage(picture)
  const scaled = (image.height * width) / image.width
  const pen = canvas.getContext('2d')
  pen.fillRect(0, 0, width, height)
  pen.drawImage(image, 0, (height - scaled) / 2, width, scaled)
  const webp = await canvas.encode('webp', 80)
  // Skips the chunk's name and its four-byte length; that length is then read back from just
  // before the data.
  const start = webp.indexOf('VP8 ') + 8
  return webp.subarray(start, start + webp.readUInt32LE(start - 4))
}

/** A silent WebM video that shows one picture after another. */
export async function film(pictures: Buffer[]) {
  const duration = Buffer.alloc(4)
  duration.writeFloatBE(pictures.length * secondsPerPicture * 1000)
  const size = element('e0', element('b0', width), element('ba', height))
  const track = element(
    'ae',
    element('d7', 1),
    element('73c5', 1),
    element('83', 1),
    element('86', 'V_VP8'),
    size,
  )
  // Clusters keep the order of the pictures although the frames are made side by side.
  const clusters = (await Promise.all(pictures.map(keyFrame))).map((frame, index) =>
    element(
      '1f43b675',
      element('e7', index * secondsPerPicture * 1000),
      element('a3', Buffer.from([0x81, 0, 0, 0x80]), frame),
    ),
  )
  const info = element('1549a966', element('2ad7b1', 1_000_000), element('4489', duration))
  return Buffer.concat([
    element('1a45dfa3', element('4282', 'webm')),
    element('18538067', info, element('1654ae6b', track), ...clusters),
  ])
}
