import { success, type Reply, type Rows } from './index'

type RowData<T> = Rows<T> | T[] | null | undefined

/** The rows in a bare list or a page, without null entries; empty for anything else. */
export function rowsIn<T>(data: RowData<T>): NonNullable<T>[] {
  const list = Array.isArray(data) ? data : data?.list
  return Array.isArray(list) ? list.filter((row) => row !== null && row !== undefined) : []
}

/** The rows of a reply. A success without rows gives an empty list; a refusal or no response gives undefined. */
export function rowsOf<T>(reply?: Reply<RowData<T>> | null): NonNullable<T>[] | undefined {
  const rows = rowsIn(reply?.data)
  return rows.length || success(reply) ? rows : undefined
}
