import { ref, shallowRef, watch } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { setStorage, takeStorage } from '@/phone/storage'
import { openPage, scrollPageTo } from '@/runtime/pages'
import type { Product } from '../shared/product'
import { filterFields, noFilter, type SortType } from './mallQuery'

const all = { id: '', name: '全部' }

/** The mall's products by category, search text, sort and filter. A change of any of them starts the list afresh. */
export function useMallList(initialCategory: () => string) {
  const categoryList = shallowRef([all])
  const categoryIndex = ref(0)
  const searchKeyword = ref('')
  const sortType = ref<SortType>('')
  const filter = shallowRef(noFilter())

  const list = usePagedList((pageNum, pageSize) =>
    getData<Rows<Product>>('/client/product/query', {
      pageNum,
      pageSize,
      productName: searchKeyword.value || undefined,
      productClassificaId: categoryList.value[categoryIndex.value]?.id || undefined,
      sortType: sortType.value,
      ...filterFields(filter.value),
    }),
  )

  watch([categoryIndex, searchKeyword, sortType, filter], () => {
    scrollPageTo(0, false)
    void list.reload({ clear: true })
  })

  function applyInitialCategory() {
    const wanted = initialCategory()
    const index = categoryList.value.findIndex(({ id, name }) => id === wanted || name === wanted)
    if (wanted && index >= 0) categoryIndex.value = index
  }
  watch(initialCategory, applyInitialCategory)

  let categoriesFailed = false
  async function loadCategoryList() {
    categoriesFailed = false
    const path = '/client/productClassification/queryWithOutPage'
    const rows = rowsOf(await getData<{ id?: string; classificationName?: string }[]>(path))
    categoriesFailed = !rows
    const named = rows?.flatMap(({ id, classificationName: name }) =>
      name ? { id: String(id ?? ''), name } : [],
    )
    categoryList.value = [all, ...(named ?? [])]
    applyInitialCategory()
  }

  void loadCategoryList()
  void list.reload()

  function init() {
    if (takeStorage('skipMallListRefresh')) return
    // The shell keeps the tab alive, so this is the only other chance for the categories.
    if (categoriesFailed) void loadCategoryList()
    if (list.state.value !== 'loading') void list.reload()
  }

  function goDetail({ id }: Product) {
    setStorage('skipMallListRefresh', 1)
    void openPage('/pagesPoints/pointsMall/mallDetails', { id })
  }

  return { categoryList, categoryIndex, searchKeyword, sortType, filter, list, init, goDetail }
}
