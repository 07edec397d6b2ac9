import { settings } from '../settings'
import { parseJson } from './json'

type ImageId = string | number | null | undefined
type ImageRecord = Partial<Record<'imageId' | 'fileId' | 'id' | 'url' | 'path', ImageId>>

/** What a record's picture field may hold: an id, several joined by commas or as a (JSON) list, or full addresses. */
export type ImageValue = ImageId | readonly (ImageId | ImageRecord)[]

/** Matches URLs and paths; anything else is a file id of the image service. */
const address = /^(https?:|wxfile:|capacitor:|blob:|data:|\/)/

/** URL prefix for an image or file id. */
export const imgHttp = () => `${settings.api}/sso/image/download?imageId=`

/** URL prefix for streaming audio or video by id. */
export const videoHttp = () => `${settings.api}/sso/image/videoByImageId?imageId=`

/** The ids or addresses in a record's picture field. */
export function imageIds(value: ImageValue): string[] {
  const text = typeof value === 'string' ? value.trim() : value
  const list = typeof text === 'string' ? readList(text) : Array.isArray(text) ? text : [text]
  return list.flatMap((id) => String(idOf(id) ?? '').trim() || [])
}

function idOf(entry: unknown) {
  if (!entry || typeof entry !== 'object') return entry
  const { imageId, fileId, id, url, path } = entry as ImageRecord
  return imageId || fileId || id || url || path
}

function readList(text: string): unknown[] {
  if (text.startsWith('data:')) return [text]
  if (text === 'null') return []
  if (!/^[["{]/.test(text)) return text.split(',')
  const value = parseJson(text) ?? []
  // Some lists were encoded twice.
  return typeof value === 'string' ? readList(value.trim()) : [value].flat()
}

export function imageAddresses(value: ImageValue): string[] {
  return imageIds(value).map((id) => (address.test(id) ? id : imgHttp() + encodeURIComponent(id)))
}

/** The address of the (first) picture; an empty text when there is none. */
export const imageAddress = (value: ImageValue) => imageAddresses(value)[0] ?? ''

/** Encodes bytes as a data URL. */
export function dataAddress(bytes: ArrayBuffer | Uint8Array, type = 'image/png'): string {
  const all = bytes instanceof Uint8Array ? bytes : new Uint8Array(bytes)
  let text = ''
  // In chunks, to stay below the engine's limit on arguments.
  for (let at = 0; at < all.length; at += 0x8000)
    text += String.fromCharCode(...all.subarray(at, at + 0x8000))
  return `data:${type};base64,${btoa(text)}`
}

/** PNG, JPEG, GIF and BMP. A refusal comes with status 200 too, as JSON. */
const signatures = [
  [0x89, 0x50, 0x4e, 0x47],
  [0xff, 0xd8, 0xff],
  [0x47, 0x49, 0x46],
  [0x42, 0x4d],
]

/** Bytes as a data address; undefined when they are no picture. */
export function pictureIn(received?: ArrayBuffer, type?: string) {
  const bytes = new Uint8Array(received ?? [])
  const isImage = signatures.some((signature) => signature.every((byte, at) => bytes[at] === byte))
  return isImage ? dataAddress(bytes, type) : undefined
}
