import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

/** A book told in a few minutes. */
export interface BookCategoryRecording {
  id: string
  categoryName: string
  author?: string
  recordImage?: string
  smallImgId?: string
  audioId?: string
  /** Seconds. */
  audioDuration?: number
}

/** The first recordings of the list; nothing when there was no answer. */
export async function firstRecordings(pageSize: number) {
  const asked = { pageSize, pageNum: 1, sortType: 3, sortOrder: 2 }
  const reply = await getData<Rows<BookCategoryRecording>>('/client/bookCategoryRecording/query', asked)
  return rowsOf(reply)
}
