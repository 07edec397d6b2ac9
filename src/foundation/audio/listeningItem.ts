import { imageAddress, videoHttp } from '../format/images'

/** A recording or a book as the server sends it, or as a page puts it together. */
export interface ListeningItem {
  id?: string | number
  categoryId?: string | number
  audioId?: string | number | null
  extendFields?: { audioId?: string | number | null } | null
  src?: string
  remoteSrc?: string
  title?: string
  categoryName?: string
  singer?: string
  author?: string
  cover?: string
  smallImgId?: string
  frontImgId?: string
  imgUrl?: string
  duration?: number | string
  audioDuration?: number | string
  rate?: number
}

export interface Track {
  id: string
  src: string
  /** A lasting URL for replaying; empty for a temporary source. */
  remoteSrc: string
  title: string
  singer: string
  cover: string
  duration: number
  rate: number
}

const remote = /^https?:\/\//
/** Temporary file URLs from an earlier launch or another app, which no longer resolve. */
const gone = /^(http:\/\/tmp\/|wxfile:\/\/|file:\/\/|_doc\/|\/_doc\/)/

/** Builds a playable track from an item; undefined if it has no source. */
export function trackOf(item: ListeningItem | null | undefined): Track | undefined {
  if (!item) return
  const { remoteSrc, src } = sourceOf(item)
  if (!src) return
  return {
    id: String(item.id || item.categoryId || ''),
    src,
    remoteSrc,
    title: item.title || item.categoryName || '听书',
    singer: item.singer || item.author || '',
    cover: item.cover || imageAddress(item.smallImgId || item.frontImgId) || item.imgUrl || '',
    duration: Number(item.duration || item.audioDuration) || 0,
    rate: item.rate || 1,
  }
}

function sourceOf(item: ListeningItem) {
  const audioId = item.audioId || item.extendFields?.audioId
  if (audioId) {
    const src = videoHttp() + encodeURIComponent(audioId)
    return { src, remoteSrc: src }
  }
  const own = item.src && !gone.test(item.src) ? item.src : ''
  const address = item.remoteSrc || own
  return remote.test(address) ? { src: address, remoteSrc: address } : { src: own, remoteSrc: '' }
}
