import { ref, type Ref } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { getData, type Rows } from '@/foundation/request'
import { rowsIn, rowsOf } from '@/foundation/request/rowsOf'
import { onLoad, scrollPageTo } from '@/runtime/pages'
import { asCatalogueRow, type PickerRow } from './pickedTitle'

/** A page of the reader's loans (tab 0) or shared copies (tab 1). */
const ownBooks = (tab: number, pageNum: number, pageSize: number) =>
  tab
    ? getData<Rows<PickerRow>>('/client/bookShare/bookShareItemsQueryByUser', {
        status: 1,
        pageNum,
        pageSize,
      })
    : getData<Rows<PickerRow>>('/client/orderLoan/myOrderItems', { pageNum, pageSize })

/** What the book picker lists: one of the two tabs, or a search of the catalogue. */
export function usePickerRows(lastIsbn: Ref<string>, scanVariant: boolean) {
  const tab = ref(0)
  const text = ref('')
  /** While the reader is typing, nothing is listed. */
  const mode = ref<'tab' | 'typing' | 'search'>('tab')
  const keywords = ref<string[]>([])
  const hasOwnBooks = ref(false)

  const list = usePagedList<PickerRow>((pageNum) =>
    mode.value === 'search' ? searchPage(pageNum) : ownBooks(tab.value, pageNum, 12),
  )

  async function searchPage(pageNum: number) {
    const fields = { searchName: text.value, isbnCode: lastIsbn.value, pageNum, pageSize: '9' }
    const reply = await getData<Rows<PickerRow>>('/client/bookCategoryQuery/query', fields)
    return { ...reply, data: { ...reply.data, list: rowsIn(reply.data).map(asCatalogueRow) } }
  }

  onLoad(() => {
    void list.reload()
    void loadKeywords()
    if (scanVariant) void countOwnBooks()
  })

  async function loadKeywords() {
    const reply = await getData<{ keyword?: string }[]>('/client/keywordQuery/queryKeyword', { status: 1 })
    keywords.value = (rowsOf(reply) ?? []).flatMap(({ keyword }) => keyword || [])
  }

  async function countOwnBooks() {
    const replies = await Promise.all([ownBooks(0, 1, 1), ownBooks(1, 1, 1)])
    hasOwnBooks.value = replies.some((reply) => Number(reply.data?.total) > 0)
  }

  function show(next: 'tab' | 'search', nextTab = tab.value) {
    mode.value = next
    tab.value = nextTab
    scrollPageTo(0, false)
    void list.reload({ clear: true })
  }

  function type(typed: string) {
    text.value = typed
    if (typed.trim()) mode.value = 'typing'
  }

  /** Without words the tab comes back. */
  function gosearch(words: string) {
    text.value = words
    if (words) show('search', 0)
    else show('tab')
  }

  function switchTab(index: number) {
    if (index === tab.value) return
    text.value = ''
    show('tab', index)
  }

  return { list, tab, text, mode, keywords, hasOwnBooks, type, gosearch, switchTab }
}
