import { expect, test } from 'vitest'
import { withoutPlace } from './filmPlace'

const bytes = (text: string) => Buffer.from(text, 'latin1')

/** A box of a film: its size, its name, what it holds. */
function box(name: string, content: string, isLong = false) {
  const size = Buffer.alloc(isLong ? 12 : 4)
  const length = size.length + 4 + content.length
  size.writeUInt32BE(isLong ? 1 : length)
  if (isLong) size.writeUInt32BE(length, 8)
  return size.toString('latin1', 0, 4) + name + size.toString('latin1', 4) + content
}

const pictures = 'pictures that say +36.6615+117.0145/ by chance'
/** As Android and as an iPhone write it, with the date, which stays. */
const android = (place: string) => box('moov', box('udta', box('\xa9xyz', `\0\x12\x15\xc7${place}/`)))
const iPhone = (place: string) =>
  box('moov', box('meta', `com.apple.quicktime.location.ISO6709\x90${place}/2026-12-27T10:00:00+0800`))

test.each([
  [
    'at its end',
    (told: boolean) => box('mdat', pictures) + android(told ? '+36.6615-117.0145' : '+00.0000-000.0000'),
  ],
  [
    'before the pictures',
    (told: boolean) =>
      box('ftyp', 'qt  ') +
      iPhone(told ? '+36.6615+117.0145+025.123' : '+00.0000+000.0000+000.000') +
      box('mdat', pictures),
  ],
  [
    'behind a box whose size is written in 64 bits',
    (told: boolean) =>
      box('mdat', pictures, true) + android(told ? '-36.6615+117.0145' : '-00.0000+000.0000'),
  ],
  ['nowhere', () => box('ftyp', 'isom') + box('mdat', pictures)],
  ['nowhere, as it is none', () => 'film'],
])('a film that tells its place %s keeps everything else', async (_, film) => {
  const clean = await withoutPlace(new Blob([bytes(film(true))], { type: 'video/mp4' }))
  expect(Buffer.from(await clean.arrayBuffer()).toString('latin1')).toBe(film(false))
  expect(clean.type).toBe('video/mp4')
})
