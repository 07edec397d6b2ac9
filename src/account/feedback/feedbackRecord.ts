export interface ProblemFeedback {
  id: string
  problem?: string | null
  /** Image ids joined by commas. */
  imageId?: string | null
  /** `bookProblem`, or none. */
  problemType?: number | string | null
  /** See `feedbackStatus`. */
  problemStatus?: number | string | null
  answer?: string | null
  createTime?: string | null
  updateTime?: string | null
}

/** A problem with a book's data. */
export const bookProblem = 6
export const bookProblemKinds = ['书名有误', '作者有误', '定价有误', '其它问题']

/** Any other state is an answered one too. */
export const feedbackStatus = { waiting: 0, answered: 1 } as const

export const isAnswered = ({ problemStatus }: ProblemFeedback) =>
  Number(problemStatus ?? feedbackStatus.waiting) !== feedbackStatus.waiting

/** The text of a report of wrong book data: title, ISBN and the ticked kinds stand before what was typed. */
export function bookReport(
  book: { categoryName?: string; isbnCode?: string },
  kinds: string[],
  text: string,
) {
  const ticked = bookProblemKinds.filter((kind) => kinds.includes(kind))
  return [`《${book.categoryName ?? ''}》`, `ISBN:${book.isbnCode ?? ''}`, ...ticked, text].join(',')
}
