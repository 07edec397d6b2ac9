import { computed, reactive, ref, watch } from 'vue'
import { usePagedList } from '@/foundation/async/usePagedList'
import { store } from '@/foundation/store'
import { usePostRows, type PostType } from '@/knowledge/shared/postRows'
import { knowledgeCount, sumOf } from '@/foundation/records/publicProfile'
import { isShown } from '@/sharecards/records'
import {
  booksPageSize,
  queryBorrowedBooks,
  queryDonatedBooks,
  querySharedBooks,
  type ReaderBook,
} from './readerBooks'
import type { Reader } from './useReader'

const bookTabs = [
  { kind: 'shared', ask: querySharedBooks, empty: '书友暂未共享图书~' },
  { kind: 'borrowed', ask: queryBorrowedBooks, empty: '书友暂未借阅图书~' },
  { kind: 'donated', ask: queryDonatedBooks, empty: '书友暂未捐赠图书~' },
] as const

const notes = '/client/bookNote/queryCurrentUserNote'
const postKinds = [
  { type: 'notes', path: notes, fields: { noteType: 1, categoryId: '' } },
  { type: 'write', path: notes, fields: { noteType: 2 } },
  { type: 'shudan', path: '/client/bookList/queryCurrentUserBookList', fields: { listType: 1 } },
  { type: 'review', path: '/client/bookReviews/queryCurrentUserReviews', fields: {} },
] as const

const subTabs: { name: string; type?: PostType; empty: string }[] = [
  { name: '全部', empty: '书友暂未发布知识~' },
  { name: '笔记', type: 'notes', empty: '书友暂未发表笔记~' },
  { name: '创作', type: 'write', empty: '书友暂未发表创作~' },
  { name: '书单', type: 'shudan', empty: '书友暂未发表书单~' },
  { name: '书评', type: 'review', empty: '书友暂未发表书评~' },
]

/** What a reader has shared, borrowed, donated and written, as far as they show it. */
export function useContentTabs({ userId, isOwner, userInfo, setting }: Reader) {
  const optionsList = computed(() => {
    const shown = setting.value
    const reader = (shown && userInfo.value) ?? {}
    return [
      { name: '共享', value: sumOf(reader.shareNo), zhanshi: Number(shown?.showSharedContent ?? 1) },
      { name: '借阅', value: sumOf(reader.loanNo), zhanshi: Number(shown?.showBorrowings ?? 1) },
      { name: '捐赠', value: sumOf(reader.donationNo), zhanshi: Number(shown?.showDonations ?? 1) },
      { name: '知识', value: knowledgeCount(reader), zhanshi: Number(shown?.showNotes ?? 1) },
    ]
  })
  const optionsLength = computed(() => optionsList.value.filter(isShown).length)
  /** -1 when no tab is shown. */
  const optionsIndex = ref(0)
  const bookTab = computed(() => bookTabs[optionsIndex.value])
  const showsKnowledge = computed(() => optionsIndex.value === bookTabs.length)

  const counts = reactive<Partial<Record<PostType, number>>>({})
  const tabHeader = computed(() =>
    subTabs.map(({ name, type }) => (type && counts[type] ? `${name}(${counts[type]})` : name)),
  )
  const tabHeaderIndex = ref(0)

  const books = usePagedList<ReaderBook>(
    async (pageNum, pageSize) => bookTab.value?.ask(userId.value, pageNum, pageSize),
    { pageSize: booksPageSize },
  )

  const posts = usePostRows()

  function load() {
    if (!setting.value || !store.loginStatus) return
    if (bookTab.value) return books.reload({ clear: true })
    if (!showsKnowledge.value) return
    const { type } = subTabs[tabHeaderIndex.value]!
    const ofReader = { queryType: '', userId: userId.value, contentType: 2 }
    return posts.start({
      sources: postKinds
        .filter((kind) => !type || kind.type === type)
        .map((kind) => ({ ...kind, fields: { ...kind.fields, ...ofReader } })),
      pageSize: type ? 12 : 4,
      counted: (of, total) => (counts[of] = total),
    })
  }

  watch(setting, () => (optionsIndex.value = optionsList.value.findIndex(isShown)), {
    flush: 'sync',
  })
  watch([setting, optionsIndex, tabHeaderIndex], load)

  const emptyText = computed(() =>
    (bookTab.value ?? subTabs[tabHeaderIndex.value]!).empty.slice(isOwner.value ? 2 : 0),
  )

  return {
    optionsList,
    optionsLength,
    optionsIndex,
    bookTab,
    showsKnowledge,
    tabHeader,
    tabHeaderIndex,
    books,
    posts,
    emptyText,
  }
}

export type ContentTabs = ReturnType<typeof useContentTabs>
