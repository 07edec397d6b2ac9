import { markRaw, ref, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { getData, success, type Rows } from '@/foundation/request'
import { usePagedList } from '@/foundation/async/usePagedList'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import type { PageState } from './useBookPage'

/** A reader who has shared copies of the title. */
export interface Sharer {
  userId: string
  userImage?: string
  nickname?: string
  /** Copies that the reader has shared. */
  shareNo?: number | null
}

/** How all reviews are sorted, with what the server is asked for. */
export const zuitab = [
  { name: '最新', value: '' },
  { name: '最热', value: 1 },
] as const

/** Which of all notes are shown, with what the server is asked for. */
export const noteTabs = [
  { name: '发现', value: 3 },
  { name: '精选', value: 4 },
  { name: '最新', value: '' },
] as const

/** What readers have added to the title. */
export function usePosts(page: PageState) {
  /** The block's first reviews and notes. */
  const shupinList = shallowRef<Rows<BookReviews>>()
  const notereadList = shallowRef<Rows<BookNote>>()

  const newestReviews = latest()
  async function getDataBookreview() {
    const fields = { categoryId: page.id, pageNum: 1, pageSize: 2, queryType: 1, privacyStatus: 2 }
    const reply = await newestReviews(getData<Rows<BookReviews>>('/client/bookReviews/query', fields))
    if (success(reply)) shupinList.value = reply.data ?? { list: [] }
  }

  const newestNotes = latest()
  async function getFirstNotes() {
    const fields = { categoryId: page.id, pageNum: 1, pageSize: 2 }
    const reply = await newestNotes(getData<Rows<BookNote>>('/client/bookNote/query', fields))
    if (success(reply)) notereadList.value = reply.data ?? undefined
  }

  /** The list of all reviews, in the order of the chosen tab. */
  const bookreviewCurrentab = ref(0)
  const bookpinList = markRaw(
    usePagedList<BookReviews>((pageNum, pageSize) =>
      getData('/client/bookReviews/query', {
        categoryId: page.id,
        pageNum,
        pageSize,
        privacyStatus: '2',
        queryType: zuitab[bookreviewCurrentab.value]?.value,
      }),
    ),
  )

  /** The list of all notes. */
  const noteTab = ref(0)
  const noteList = markRaw(
    usePagedList<BookNote>((pageNum, pageSize) =>
      getData('/client/bookNote/query', {
        categoryId: page.id,
        pageNum,
        pageSize,
        queryType: noteTabs[noteTab.value]?.value,
      }),
    ),
  )

  const sharePerson = markRaw(
    usePagedList<Sharer>(
      (pageNum, pageSize) =>
        getData('/client/bookItem/queryItemShareUser', { categoryId: page.id, pageNum, pageSize }),
      { pageSize: 5, key: ({ userId }) => userId },
    ),
  )

  /** Renews the reviews that the page shows, after one has been written or changed. */
  async function loadReviews() {
    if (page.bookpinMore) await bookpinList.reload()
    else if (!page.noteReadMore) await getDataBookreview()
  }

  /** The same for notes. */
  async function getDataNotereview() {
    if (page.noteReadMore) await noteList.reload()
    else if (!page.bookpinMore) await getFirstNotes()
  }

  return {
    shupinList,
    notereadList,
    bookpinList,
    bookreviewCurrentab,
    noteList,
    noteTab,
    sharePerson,
    loadReviews,
    getDataNotereview,
  }
}
