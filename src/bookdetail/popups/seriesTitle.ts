import type { Title } from '@/foundation/records/bookCategory'

/** A title of a series; `select` marks one that can't be chosen any more. */
export type SeriesTitle = Title & { select?: boolean }

/** Under which id a basket takes the title: only a loan goes by the title itself. */
export const seriesId = ({ id, newBookId }: Title, booktype: string | number) =>
  (Number(booktype) ? newBookId : id) || ''
