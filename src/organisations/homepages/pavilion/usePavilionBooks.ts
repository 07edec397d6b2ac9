import { computed, ref, shallowRef } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { jiequName } from '@/foundation/format/text'
import type { OpenedBook } from '@/foundation/navigation/openedBook'
import { getBookClass, getBookListdian, type BookClass } from '@/foundation/records/bookQueries'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsIn, rowsOf } from '@/foundation/request/rowsOf'

const [all, popular] = [0, 1]

/** The books of a pavilion by class: all of them, the most borrowed, then the classes of the first level. */
export function usePavilionBooks(code: () => string | undefined) {
  const classes = shallowRef<BookClass[]>([])
  const chosen = ref(all)
  /** The pavilion has no books at all. */
  const bare = ref(false)
  let started = false

  const names = computed(() => [
    '全部',
    '热门',
    ...classes.value.map(({ classification }) => jiequName(classification, 4)),
  ])

  const list = usePagedList<OpenedBook>(async (pageNum) => {
    const place = { warehouseCode: code(), regionId: 'wu' }
    const asked = chosen.value
    if (asked === popular) {
      const fields = { pageNum, pageSize: 15, isBorrow: 2, stock: 1, ...place }
      return getData<Rows<OpenedBook>>('/client/bookCategoryQuery/bestSelling', fields)
    }
    const filter = { class1: classes.value[asked - 2]?.id ?? '', class2: '', class3: '', isBorrow: 1 }
    const reply = await getBookListdian<OpenedBook>({ ...filter, ...place }, pageNum)
    if (asked === all && pageNum === 1 && success(reply)) bare.value = !rowsIn(reply.data).length
    return reply
  })

  const restart = () => list.reload({ clear: true })

  /** The shelves stay as they are when the reader comes back, and grow by a page. */
  async function load() {
    void (started ? list.loadMore() : restart())
    started = true
    classes.value = rowsOf(await getBookClass()) ?? classes.value
  }

  function clickItem(index: number) {
    if (index === chosen.value) return
    chosen.value = index
    void restart()
  }

  return { list, names, chosen, bare, load, restart, clickItem }
}

export type PavilionBooks = ReturnType<typeof usePavilionBooks>
