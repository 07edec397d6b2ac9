import { computed, ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { usePagedList } from '@/foundation/async/usePagedList'
import type { BookCategoryRecording } from '@/foundation/audio/recording'
import { shownDate, time } from '@/foundation/format/dates'
import { titleId } from '@/foundation/records/bookCategory'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { bookListItems, type BookList, type BookListItem } from '@/knowledge/shared/bookList'

interface ListeningBookList {
  id: string
  title?: string
  /** Its entries that have a recording, once they are loaded. */
  listeningList?: BookCategoryRecording[]
}

/** The server knows a recording by its title's id, not by that of the entry. */
const recordingOf = (entry: BookListItem): BookCategoryRecording => ({
  id: titleId(entry),
  categoryName: entry.categoryName || entry.userPutCategoryName || '',
  author: entry.author,
  smallImgId: entry.smallImgId,
  frontImgId: entry.frontImgId,
  audioId: entry.audioId,
  audioDuration: entry.audioDuration,
})

/** "05-06 07:08" */
export function lastListened(updateTime?: string | null) {
  if (!updateTime) return '--'
  const text = shownDate(updateTime)
  return /^\d{4}-(\d\d-\d\d \d\d:\d\d)/.exec(text)?.[1] ?? (time(text, 'quan').slice(5) || text)
}

/** The user's reading lists that hold audiobooks, and what they have listened to. */
export function useOwnListening() {
  const myBookListeningList = ref<ListeningBookList[]>()
  const selectedBookFilterIndex = ref(0)
  const selectedList = computed(() => myBookListeningList.value?.[selectedBookFilterIndex.value])
  const bookFailed = ref(false)
  const newestLists = latest()

  async function getMyBookListeningList() {
    bookFailed.value = false
    const fields = { pageSize: 999, pageNum: 1, listType: 2 }
    const asked = getData<Rows<BookList>>('/client/bookList/queryCurrentUserBookRecordingList', fields)
    const answer = await newestLists(asked.then((reply) => ({ lists: rowsOf(reply) })))
    if (!answer) return
    if (!answer.lists) return void (bookFailed.value = true)
    myBookListeningList.value = answer.lists.map(({ id, title }) => ({ ...listOf(id), id, title }))
    await onSelectBookFilter(Math.max(0, Math.min(selectedBookFilterIndex.value, answer.lists.length - 1)))
  }

  const listOf = (wanted: string) => myBookListeningList.value?.find(({ id }) => id === wanted)

  async function onSelectBookFilter(index: number) {
    selectedBookFilterIndex.value = index
    bookFailed.value = false
    const id = selectedList.value?.id
    if (!id) return
    const entries = rowsOf(await bookListItems(id))
    const list = listOf(id)
    if (list && entries) list.listeningList = entries.filter(({ audioId }) => audioId).map(recordingOf)
    else if (list === selectedList.value) bookFailed.value = true
  }

  const history = usePagedList<BookCategoryRecording>(
    (pageNum, pageSize) => getData('/client/bookCategoryRecording/queryPlayHistory', { pageSize, pageNum }),
    { inferEnd: true },
  )

  return {
    myBookListeningList,
    selectedBookFilterIndex,
    selectedList,
    bookFailed,
    history,
    getMyBookListeningList,
    onSelectBookFilter,
  }
}

export type OwnListening = ReturnType<typeof useOwnListening>
