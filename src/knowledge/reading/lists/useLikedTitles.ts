/*
 * Loads the liked titles page by page for the chosen class, and keeps their like marks in step
 * with the server and with the page opened from the list. `classIndex` picks the class for the
 * requests, while `setLike` changes a loaded row in place. The store's `knowRefresh2` carries a
 * title to the opened page and is read back on the next show.
 */
import { ref, shallowRef, watch } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { goRoute } from '@/foundation/navigation/navigation'
import { openBook, type OpenedBook } from '@/foundation/navigation/openedBook'
import type { BookClass } from '@/foundation/records/bookQueries'
import { getData, post, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { store } from '@/foundation/store'
import { onShow } from '@/runtime/pages'

type LikedTitle = OpenedBook & { like?: boolean | null }

const idOf = ({ categoryId, id }: LikedTitle) => categoryId || id
/**
 * Stands first in `classes`; its empty id means no filter, and marks the reply from which `total`
 * may be taken.
 */
const everyClass = { id: '', classification: '全部' }

/** The titles that the user likes, by class. One that is unliked stays in the list until it is loaded again. */
export function useLikedTitles() {
  const classes = shallowRef([everyClass])
  const classIndex = ref(0)
  /** Over all classes. */
  const total = ref(0)

  const list = usePagedList<LikedTitle>(
    async (pageNum, pageSize) => {
      const classification1 = classes.value[classIndex.value]?.id ?? ''
      const fields = { pageNum, pageSize, classification1 }
      const reply = await getData<Rows<LikedTitle>>('/client/bookCategoryLike/query', fields)
      if (reply.resultDes !== '操作成功') return undefined
      // Later pages and single classes leave `total` alone, so it stays the number over all
      // classes.
      if (pageNum === 1 && !classification1) total.value = Number(reply.data?.total) || 0
      return reply
    },
    { key: idOf, pageSize: 12 },
  )

  async function loadClasses() {
    const rows = rowsOf(await getData<BookClass[]>('/client/bookClassification/query', { parentId: -1 }))
    if (rows) classes.value = [everyClass, ...rows]
  }

  // The classes may have failed together with the list.
  watch(list.state, (_, before) => before === 'failed' && classes.value.length === 1 && loadClasses())

  const setLike = (title: LikedTitle, like: boolean) => list.update(idOf(title), (row) => ({ ...row, like }))
  const underway = new Set<string>()

  async function toggleLike(title: LikedTitle) {
    const id = idOf(title)
    // A second tap while the title's request is still out does nothing, so like and unlike can't
    // overtake each other.
    if (!id || underway.has(id)) return
    underway.add(id)
    const path = title.like
      ? '/client/bookCategoryLike/unlikeThisCategory'
      : '/client/bookCategoryLike/likeThisCategory'
    if (success(await post(`${path}?id=${encodeURIComponent(id)}`))) setLike(title, !title.like)
    underway.delete(id)
  }

  function open(title: LikedTitle) {
    store.setValue('knowRefresh2', { ...title, id: title.id ?? undefined })
    void openBook(title, {}, goRoute)
  }

  onShow(() => {
    const back = store.knowRefresh2
    // Emptied on reading, so that a later show doesn't put an old like back on the row.
    store.setValue('knowRefresh2', undefined)
    if (back?.type === 'bookdetails') setLike(back, !!back.like)
  })

  return { classes, classIndex, total, list, loadClasses, toggleLike, open }
}
