import type { Reply, Rows } from './index'

/** The rows of a reply, which come alone or as a page; nothing without either. */
export const rowsOf = <T>(reply?: Reply<Rows<T> | T[] | null | undefined>): T[] | undefined =>
  Array.isArray(reply?.data) ? reply.data : reply?.data?.list
