import { usePagedList, type PagedListOptions } from '@/foundation/async/usePagedList'

/** The paged list with the studies' rules: 20 a page, the end by `nextPage`, a row seen again is updated in place. */
export const useStudyList = <T extends object>(
  ask: Parameters<typeof usePagedList<T>>[0],
  options?: PagedListOptions<T>,
) => usePagedList(ask, { pageSize: 20, inferEnd: true, merge: true, ...options })
