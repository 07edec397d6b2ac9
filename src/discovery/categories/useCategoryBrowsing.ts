import { ref, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { usePagedList } from '@/foundation/async/usePagedList'
import { bookTypes, titleId, type BookType } from '@/foundation/records/bookCategory'
import { getBookClass, getBookList, type BookClass } from '@/foundation/records/bookQueries'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { onLoad, usePage } from '@/runtime/pages'
import type { TitleRow } from '@/shell/titleCard/titleRow'
import { readClassIdList } from './classIdList'

function bestSellers(booktype: BookType, pageNum: number) {
  const page = { pageNum, pageSize: 10 }
  return booktype === bookTypes.new
    ? getData<Rows<TitleRow>>('/client/newBookCategory/query', { ...page, queryType: 'cx' })
    : getData<Rows<TitleRow>>('/client/bookCategoryQuery/bestSelling', { ...page, isBorrow: '', stock: 1 })
}

/** The titles of one first-level class, narrowed by the two levels below it. */
export function useCategoryBrowsing() {
  const { query } = usePage()
  const title = query.name || '分类'
  const asked = Object.values(bookTypes).find((type) => type === Number(query.booktype))
  const booktype = ref<BookType>(asked ?? bookTypes.loan)
  let classIdList = readClassIdList(query.classIdList)
  /** The page's first-level class. */
  const yijiId = classIdList.class1

  const listTwo = shallowRef<BookClass[]>([])
  const listThree = shallowRef<BookClass[]>([])
  /** The chosen chips of the two strips; -1 for "全部". */
  const upperActiv2 = ref(-1)
  const upperActiv3 = ref(-1)
  /** The second-level class whose classes the third strip shows. */
  const upperActivname3 = shallowRef<BookClass>()

  const books = usePagedList<TitleRow>(
    (pageNum) =>
      title === '畅销书'
        ? bestSellers(booktype.value, pageNum)
        : getBookList(classIdList, pageNum, 10, booktype.value),
    { key: titleId },
  )
  const reload = () => books.reload({ clear: true })

  async function loadListTwo() {
    if (yijiId && !listTwo.value.length) listTwo.value = rowsOf(await getBookClass(yijiId)) ?? []
  }

  const newest = latest()
  async function loadListThree(parent: BookClass) {
    const found = rowsOf(await newest(getBookClass(parent.id)))
    if (!found) return
    listThree.value = found
    upperActivname3.value = parent
  }

  function chooseSecond(index: number, changed = index !== upperActiv2.value) {
    const chosen = listTwo.value[index]
    const wasNarrowed = upperActiv3.value >= 0
    upperActiv2.value = index
    classIdList = { class1: chosen?.parentId || yijiId, class2: chosen?.id ?? '', class3: '' }
    if (!chosen) {
      newest.drop()
      return reload()
    }
    upperActiv3.value = -1
    void loadListThree(chosen)
    if (changed || wasNarrowed || books.state.value === 'failed') return reload()
  }

  function chooseThird(index: number, changed: boolean) {
    const chosen = listThree.value[index]
    if (chosen && !changed && books.state.value !== 'failed') return
    classIdList = { class1: yijiId, class2: upperActivname3.value?.id ?? '', class3: chosen?.id ?? '' }
    return reload()
  }

  onLoad(() => Promise.all([loadListTwo(), reload()]))
  watch(booktype, reload)

  return {
    title,
    booktype,
    books,
    listTwo,
    listThree,
    upperActiv2,
    upperActiv3,
    upperActivname3,
    loadListTwo,
    chooseSecond,
    chooseThird,
  }
}
