import { ref, shallowRef } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { bookTypes } from '@/foundation/records/bookCategory'
import { getBookList, type BookClass } from '@/foundation/records/bookQueries'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import type { TitleRow } from '@/shell/titleCard/titleRow'

/** The region's titles to borrow, or its `used` ones, under a row of first-level classes. */
export function useClassTitles(pageSize: number, { used = false } = {}) {
  const classes = shallowRef<BookClass[]>([])
  /** -1 for "全部". */
  const chosen = ref(-1)

  const titles = usePagedList<TitleRow>((pageNum) => {
    const class1 = classes.value[chosen.value]?.id ?? ''
    const filter = { class1, class2: '', class3: '', type: used ? 6 : '' }
    return getBookList(filter, pageNum, pageSize, used ? bookTypes.used : undefined)
  })

  async function loadClasses() {
    const reply = await getData<BookClass[]>('/client/bookClassification/query', { parentId: -1 })
    if (reply.data) classes.value = rowsOf(reply) ?? []
  }

  /** The chosen chip asks again only after a failure. */
  function choose(_index: number, changed: boolean) {
    if (changed) return titles.reload({ clear: true })
    if (titles.state.value === 'failed') return titles.loadMore()
  }

  // Another try for the titles is also one for classes that failed with them.
  const list = {
    ...titles,
    loadMore() {
      if (titles.state.value === 'failed' && !classes.value.length) void loadClasses()
      return titles.loadMore()
    },
  }

  return { classes, chosen, titles, list, loadClasses, choose }
}
