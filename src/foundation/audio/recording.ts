import type { ListeningItem } from './listeningItem'
import { imageAddress, videoHttp } from '../format/images'
import { getData, type Rows } from '../request'

interface OrderKeys {
  /** Orders the hot list: a date, digits or a number. */
  recommendSortTime?: string | number | null
  /** Orders the latest list, as text. */
  activeSortUid?: string | null
}

/** A title told in a few minutes. */
export interface BookCategoryRecording extends OrderKeys {
  /** The id of its title. */
  id: string
  categoryName?: string
  author?: string
  audioId?: string
  /** Seconds. */
  audioDuration?: number
  recordImage?: string
  smallImgId?: string
  frontImgId?: string
  /** The text that is read. */
  audioContent?: string
  /** Records from the feed keep their order keys here. */
  extendFields?: (OrderKeys & ListeningItem['extendFields']) | null
  /** In the history: when the user last listened. */
  updateTime?: string
}

/** A recording with the addresses of its cover and its sound. */
export type Playable = BookCategoryRecording & { cover: string; src: string }

/** 3 the hot order; empty the latest. */
export type SortType = 3 | ''

export const playable = (recording: BookCategoryRecording): Playable => ({
  ...recording,
  cover: imageAddress(recording.recordImage || recording.smallImgId || recording.frontImgId),
  src: recording.audioId ? videoHttp() + recording.audioId : '',
})

export const queryRecordings = (fields: object, flag?: 'wutip') =>
  getData<Rows<BookCategoryRecording>>('/client/bookCategoryRecording/query', fields, flag)

export const recordingDetail = (id: string) =>
  getData<BookCategoryRecording>('/client/bookCategoryRecording/detail', { id }, 'wutip')
