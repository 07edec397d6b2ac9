import { time, type DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'

/** One loan of a sharer's copy. */
export type BorrowRecord = Sparse<{
  orderTime: DateText
  userId: string
  userImage: string
  userName: string
  categoryName: string
}>

/** `usePagedList` options: the records promise no id of their own, so none is taken for a duplicate. */
export const borrowPaging = { key: () => undefined }

/** The records by year, within a year as they were received. The first line of a year carries its heading. */
export function byYear(records: readonly BorrowRecord[], oldestFirst = false) {
  return records
    .map((record, id) => {
      const day = time(record.orderTime || null, 'qu')
      return { id, record, year: day.slice(0, 4), day: day.slice(5) }
    })
    .sort((one, other) => (Number(other.year) - Number(one.year)) * (oldestFirst ? -1 : 1))
    .map((line, index, all) => ({
      ...line,
      heading: line.year && line.year !== all[index - 1]?.year ? `${line.year}年` : '',
    }))
}
