import type { BookListItem } from './bookList'

/** Of a booklist's entry. */
export const readStatus = { unread: 1, read: 2 } as const

export const hasBeenRead = (entry: Pick<BookListItem, 'readStatus'>) =>
  Number(entry.readStatus) === readStatus.read
