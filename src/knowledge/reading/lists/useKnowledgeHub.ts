import { computed, ref, shallowRef, watch } from 'vue'
import { store } from '@/foundation/store'
import { onLoad, onShow, scrollPageTo, usePage } from '@/runtime/pages'
import { usePostRows, type Listed, type PostRow, type PostSource } from '../../shared/postRows'
import type { UserPunchClock } from '../../shared/userPunchClock'
import { queryBookGroups, withUnlinkedFirst, type BookGroup } from './bookGroups'
import { countedLabel, usePostCounts } from './postCounts'

type ClockRow = Listed<'clock'> & UserPunchClock

type HubRow = PostRow | ClockRow

const tabHeader = [
  { title: '全部', type: 'all' },
  { title: '笔记', type: 'notes' },
  { title: '打卡', type: 'clock' },
  { title: '创作', type: 'write' },
  { title: '书单', type: 'shudan' },
  { title: '书评', type: 'review' },
  { title: '书摘', type: 'shuzhai' },
] as const

export const notesTab = tabHeader.findIndex(({ type }) => type === 'notes')

/** The requests for the user's own posts; "most liked" is 4 for all kinds but reviews. */
function hubSources(queryType: string, group?: BookGroup): PostSource<HubRow['type']>[] {
  const path = '/client/bookNote/queryCurrentUserNote'
  const book = {
    categoryId: group?.categoryId ?? '',
    ...(group && !group.categoryId && { categoryIdType: 1 }),
  }
  return [
    { type: 'notes', path, fields: { queryType, noteType: 1, ...book } },
    {
      type: 'review',
      path: '/client/bookReviews/queryCurrentUserReviews',
      fields: { queryType: queryType && 1 },
    },
    { type: 'write', path, fields: { queryType, noteType: 2 } },
    { type: 'shudan', path: '/client/bookList/queryCurrentUserBookList', fields: { queryType } },
    { type: 'clock', path: '/client/userPunchClock/query' },
    { type: 'shuzhai', path, fields: { queryType, noteType: 4 } },
  ]
}

/** Everything that the user has published, by kind, order and book. `refreshed` runs with every full load. */
export function useKnowledgeHub(refreshed: () => unknown) {
  const tabHeaderIndex = ref(Number(usePage().query.tabsIndex ?? 0))
  const tab = computed(() => tabHeader[tabHeaderIndex.value])
  const sort = ref('')

  const booklist = shallowRef<BookGroup[]>([])
  /** Kept by id, because new notes can change the order of the groups. Undefined: all notes. */
  const chosenBook = ref<string>()
  const current2Tab = computed({
    get: () => booklist.value.findIndex(({ categoryId }) => categoryId === chosenBook.value),
    set: (index) => (chosenBook.value = booklist.value[index]?.categoryId ?? undefined),
  })
  const group = computed(() => booklist.value[current2Tab.value])
  /** The strip of books is open. */
  const setbookshe = ref(false)

  const posts = usePostRows<HubRow>()
  const sources = computed(() => hubSources(sort.value, group.value))
  /** A filtered list doesn't tell how many notes there are. */
  const isCounted = (type: string) => type !== 'notes' || !group.value
  const { counts } = usePostCounts(posts.busy, () =>
    tab.value?.type === 'all'
      ? []
      : sources.value.filter(({ type }) => type !== tab.value?.type && isCounted(type)),
  )
  const tabs = computed(() => tabHeader.map(({ title, type }) => countedLabel(title, counts[type])))

  function defaultTypeFunc() {
    const shown = tab.value?.type
    if (!shown) return
    void posts.start({
      sources: sources.value.filter(({ type }) => shown === 'all' || type === shown),
      pageSize: shown === 'all' ? 4 : 12,
      counted: (type, total) => isCounted(type) && (counts[type] = total),
    })
  }

  async function begin() {
    const groups = await queryBookGroups()
    if (!groups) return
    booklist.value = withUnlinkedFirst(groups)
    // The last note on the chosen book may be gone.
    if (!group.value) chosenBook.value = undefined
  }

  function refresh() {
    store.setValue('firstType', '')
    void begin()
    defaultTypeFunc()
    refreshed()
  }

  onLoad(refresh)
  // What failed together with the list is asked for again with it.
  watch(posts.state, (_, before) => {
    if (before !== 'failed' || booklist.value.length) return
    void begin()
    refreshed()
  })
  onShow(() => store.firstType && refresh())
  watch([tabHeaderIndex, sort, chosenBook], () => {
    if (tab.value?.type !== 'notes') setbookshe.value = false
    scrollPageTo(0, false)
    defaultTypeFunc()
  })

  return { tabs, tabHeaderIndex, tab, sort, booklist, current2Tab, group, setbookshe, posts, counts }
}
