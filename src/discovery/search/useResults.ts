import { latest } from '@/foundation/async/latest'
import type { Reply, Rows } from '@/foundation/request'
import { usePagedList } from '@/foundation/async/usePagedList'
import { onShow } from '@/runtime/pages'
import { rowsOf } from '@/foundation/request/rowsOf'

type Ask<T> = (pageNum: number, pageSize: number) => Promise<Reply<Rows<T>> | undefined>

/**
 * The results of one search. When the reader comes back to the page, the rows are renewed where they stand, so that
 * the place in the list is not lost.
 */
export function useResults<T extends object>(
  ask: Ask<T>,
  { key, pageSize }: { key: (row: T) => unknown; pageSize: number },
) {
  const list = usePagedList<T>(ask, { key, pageSize })
  const newest = latest()
  let begun = false

  async function renew() {
    const pages = Math.ceil(list.rows.value.length / pageSize)
    for (let pageNum = 1; pageNum <= pages; pageNum++) {
      const reply = await newest(ask(pageNum, pageSize))
      if (!reply) return
      for (const row of rowsOf(reply) ?? []) list.update(key(row), () => row)
    }
  }

  onShow(() => {
    if (begun) return renew()
    begun = true
    return list.reload()
  })
  return list
}
