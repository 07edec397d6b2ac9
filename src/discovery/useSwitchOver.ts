import { latest } from '@/foundation/async/latest'
import type { PagedList } from '@/foundation/async/usePagedList'
import { scrollPageTo } from '@/runtime/pages'

/** Starts a list again for another class. The old rows stay until the answer, but don't pass for it when it fails. */
export function useSwitchOver<T extends object>(list: PagedList<T>) {
  const newest = latest()
  return async () => {
    scrollPageTo(0)
    const state = await newest(list.reload({ fromTop: true }).then(() => list.state.value))
    if (state === 'failed') list.rows.value = []
  }
}
