import { reactive, ref, shallowRef, watch } from 'vue'
import type { BookClass } from '@/foundation/records/bookQueries'
import type { Rows } from '@/foundation/request'
import { getQueryDiscount } from '@/foundation/request/parameters'
import { rowsIn } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'
import { onUnload } from '@/runtime/pages'
import { api, request, type BookFields } from '../../shared/organizePageClient'
import { useDirectList } from '../../useDirectList'

const searchDelay = 350

/** The titles in the pavilions of an exclusive page; every change of `filter` starts the list again. */
export function useBorrowBooks(id: string) {
  const filter = reactive<BookFields>({
    keyword: '',
    classification1: '',
    classification2: '',
    bookType: '0',
  })
  /** What is typed, before it becomes the filter's keyword. */
  const keyword = ref('')
  const firstCategories = shallowRef<BookClass[]>([])
  const secondCategories = shallowRef<BookClass[]>([])
  let timer: ReturnType<typeof setTimeout> | undefined

  const list = useDirectList(async (paging) =>
    id ? api.borrowBooks({ id, ...filter, ...paging }) : undefined,
  )
  watch(filter, () => list.reload({ clear: true }), { immediate: true })

  function applySearch() {
    clearTimeout(timer)
    filter.keyword = keyword.value.trim()
  }
  watch(keyword, () => {
    clearTimeout(timer)
    timer = setTimeout(applySearch, searchDelay)
  })
  onUnload(() => clearTimeout(timer))

  async function classesBelow(parentId: string) {
    try {
      return rowsIn(await request<Rows<BookClass> | BookClass[]>('bookClassification/query', { parentId }))
    } catch {
      showToast('图书分类加载失败')
      return []
    }
  }

  async function chooseFirst(classId = '') {
    if (classId === filter.classification1) return
    Object.assign(filter, { classification1: classId, classification2: '' })
    secondCategories.value = []
    const classes = classId ? await classesBelow(classId) : []
    if (classId === filter.classification1) secondCategories.value = classes
  }

  void getQueryDiscount('brOrderMonthDayRentDiscount')
  void classesBelow('-1').then((classes) => (firstCategories.value = classes))

  return { filter, keyword, firstCategories, secondCategories, list, applySearch, chooseFirst }
}
