export interface ProblemFeedback {
  id: string
  problem?: string | null
  /** Image ids joined by commas. */
  imageId?: string | null
  /** 6: a problem with a book's data. */
  problemType?: number | string | null
  /** 0 awaits a reply; anything else has one. */
  problemStatus?: number | string | null
  answer?: string | null
  createTime?: string | null
  updateTime?: string | null
}

export const bookProblem = 6
export const bookProblemKinds = ['书名有误', '作者有误', '定价有误', '其它问题']

export const isAnswered = ({ problemStatus }: ProblemFeedback) => Number(problemStatus ?? 0) !== 0

/** The text of a report of wrong book data: title, ISBN and the ticked kinds stand before what was typed. */
export function bookReport(
  book: { categoryName?: string; isbnCode?: string },
  kinds: string[],
  text: string,
) {
  const ticked = bookProblemKinds.filter((kind) => kinds.includes(kind))
  return [`《${book.categoryName ?? ''}》`, `ISBN:${book.isbnCode ?? ''}`, ...ticked, text].join(',')
}
