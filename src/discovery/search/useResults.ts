import { usePagedList } from '@/foundation/async/usePagedList'
import { onShow } from '@/runtime/pages'
import type { Search } from './searchTabs'

/** The results of one search. They load again whenever the page shows, unless they are those of a scanned ISBN. */
export function useResults<T extends object>(
  search: Search,
  ...[ask, options]: Parameters<typeof usePagedList<T>>
) {
  const list = usePagedList<T>(ask, { ...options, inferEnd: true })
  let begun = false

  onShow(() => {
    if (begun && search.isbnCode) return
    begun = true
    return list.reload()
  })
  return list
}
