/** The title that a post is about, as one page hands it to a writer. */
export interface LinkedTitle {
  categoryId?: string | null
  categoryName?: string | null
  author?: string | null
  /** The cover's full address, or empty. */
  booksImg?: string | null
}
