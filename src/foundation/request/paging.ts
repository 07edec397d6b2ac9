import type { Rows } from './index'

/** The page to ask for after this one, or 0 at the end, from whatever the reply tells of its paging. */
export function nextPage(
  data: Rows<unknown> | unknown[] | null | undefined,
  rows: readonly unknown[],
  pageNum: number,
  pageSize: number,
) {
  const { hasNextPage, nextPage: given = null, total = null } = (!Array.isArray(data) && data) || {}
  if (hasNextPage === false) return 0
  if (given !== null) return Number(given) || 0
  if (total !== null && pageNum * pageSize >= Number(total)) return 0
  return rows.length >= pageSize ? pageNum + 1 : 0
}

/** A new row replaces the one with its id, or is appended. */
export function mergeRows<Row extends { id?: unknown }>(rows: readonly Row[], more: readonly Row[]) {
  return [...new Map([...rows, ...more].map((row) => [String(row.id), row])).values()]
}
