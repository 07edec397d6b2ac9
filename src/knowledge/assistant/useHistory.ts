import { ref, type Ref } from 'vue'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { markdownToHtml, replaceContent } from './answerHtml'
import { entriesOf, isOver, type ChatMessage, type SessionEntry } from './sessionEntry'

type Row = Sparse<ChatMessage>

const query = (fields: object) => getData<Rows<Row>>('/client/capi/chat/query', fields)
const convert = (rows: Row[]) => entriesOf(rows, (text) => replaceContent(markdownToHtml(text)))

/** The stored part of the conversation. `keepPlace` runs a change without moving what is on the screen. */
export function useHistory(sessionList: Ref<SessionEntry[]>, keepPlace: (change: () => void) => unknown) {
  const isLoading = ref(false)
  const hasNextPage = ref(true)
  const failed = ref(false)
  /** An earlier session is about to appear above the greeting, which therefore stands at the end. */
  const isFilling = ref(false)
  let pageNum = 0

  /** The entries of a session that still goes on; none when it is over or can't be read. */
  async function getCurrentSessionList() {
    const [newest] = rowsOf(await query({ pageSize: 1, pageNum: 1 })) ?? []
    if (!newest?.createTime || isOver(newest.createTime)) {
      isFilling.value = !!newest
      return []
    }
    const entries = await convert(rowsOf(await getData<Row[]>('/client/capi/chat/userLatestMessages')) ?? [])
    if (entries.length) pageNum = 1
    return entries
  }

  async function getHistory() {
    const [oldest] = sessionList.value
    if (!oldest || isLoading.value || !hasNextPage.value) return
    isLoading.value = true
    const reply = await query({ pageSize: 10, pageNum, createTimeLessThan: oldest.createTime })
    const rows = rowsOf(reply)
    const entries = await convert(rows ?? [])
    keepPlace(() => {
      isLoading.value = isFilling.value = false
      failed.value = !rows
      if (!rows) return
      pageNum++
      hasNextPage.value = !!reply.data?.hasNextPage
      sessionList.value.unshift(...entries)
    })
  }

  return { isLoading, hasNextPage, failed, isFilling, getCurrentSessionList, getHistory }
}
