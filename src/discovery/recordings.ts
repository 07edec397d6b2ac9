import { queryRecordings } from '@/foundation/audio/recording'
import { rowsOf } from '@/foundation/request/rowsOf'

/** The first recordings of the list; nothing when there was no answer. */
export const firstRecordings = async (pageSize: number) =>
  rowsOf(await queryRecordings({ pageSize, pageNum: 1, sortType: 3, sortOrder: 2 }))
