import avatar from './avatar.svg'
import { settings } from '../settings'

/** What a record's picture field may hold: an id, several joined by commas or as a (JSON) list, or full addresses. */
export type ImageValue = string | number | readonly (string | number | null | undefined)[] | null | undefined

/** Matches URLs and paths; anything else is a file id of the image service. */
const address = /^(https?:|wxfile:|capacitor:|blob:|data:|\/)/

/** URL prefix for an image or file id. */
export const imgHttp = () => `${settings.api}/sso/image/download?imageId=`

/** URL prefix for streaming audio or video by id. */
export const videoHttp = () => `${settings.api}/sso/image/videoByImageId?imageId=`

export const avatarDefault = () => (settings.defaultAvatarId ? imgHttp() + settings.defaultAvatarId : avatar)

/** The ids or addresses in a record's picture field. */
export function imageIds(value: ImageValue): string[] {
  const text = typeof value === 'string' ? value.trim() : value
  const list = typeof text === 'string' ? readList(text) : Array.isArray(text) ? text : [text]
  return list.flatMap((id) => String(id ?? '').trim() || [])
}

function readList(text: string): unknown[] {
  if (text.startsWith('data:')) return [text]
  if (!text.startsWith('[')) return text.split(',')
  try {
    return JSON.parse(text) as unknown[]
  } catch {
    return []
  }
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
