/*
 * Writes the PNG format directly: a header, the compressed rows and an end mark, each wrapped by
 * chunk with its length and checksum. One byte stands for one grey dot.
 */
import { crc32, deflateSync } from 'node:zlib'
import { encodeQR } from 'qr'

/** A QR code as a PNG picture, some dots for each of its squares; `border` counts squares. */
export function qrCode(words: string, scale = 10, border = 2) {
  const squares = encodeQR(words, 'raw', { ecc: 'medium', border })
  const size = squares.length * scale
  const header = Buffer.alloc(13)
  header.writeUInt32BE(size, 0)
  header.writeUInt32BE(size, 4)
  header[8] = 8
  // The extra first byte of a row stays zero, meaning no filter. One buffer serves for all `scale`
  // equal rows.
  const rows = squares.flatMap((row) => {
    const dots = Buffer.alloc(size + 1)
    row.forEach((dark, column) => dots.fill(dark ? 0x17 : 0xff, 1 + column * scale, 1 + (column + 1) * scale))
    return Array<Buffer>(scale).fill(dots)
  })
  const chunks = [
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.concat(rows))),
    chunk('IEND', Buffer.alloc(0)),
  ]
  return Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), ...chunks])
}

function chunk(name: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(name), data])
  const [length, check] = [Buffer.alloc(4), Buffer.alloc(4)]
  length.writeUInt32BE(data.length)
  // The checksum covers name and data but not the length.
  check.writeUInt32BE(crc32(body))
  return Buffer.concat([length, body, check])
}
