import { ref, shallowRef, type Ref } from 'vue'
import { getData, postJson, success, type Rows } from '@/foundation/request'
import { nextPage } from '@/foundation/request/paging'
import { rowsIn } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'
import { onUnload, usePage } from '@/runtime/pages'
import {
  mergeMessages,
  oldestFirst,
  reaches,
  shownMessage,
  unreadBatches,
  type ChatRoomMessage,
  type ShownMessage,
} from './chatMessage'
import type { ChatScroll } from './useChatScroll'

const pageSize = 30

/** The messages of a room: the newest ones, the older history, and their read marks. */
export function useChatMessages(roomId: Ref<string>, scroll: ChatScroll) {
  const page = usePage()
  const currentUserId = String(getStorage('userMessage')?.userId || getStorage('userId') || '')
  const messages = shallowRef<ShownMessage[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  /** The next older page; 0 when there is none. */
  const historyPage = ref(0)
  const historyLoading = ref(false)
  let latestLoading = false
  let loadFollows = false
  let pendingBottomJump = false
  let unloaded = false
  onUnload(() => (unloaded = true))

  const shown = (rows: ChatRoomMessage[]) => rows.map((row) => shownMessage(row, currentUserId))

  async function readPage(pageNum: number) {
    if (unloaded) return
    const fields = { roomId: roomId.value, pageNum, pageSize }
    const reply = await getData<Rows<ChatRoomMessage>>('/client/capi/chat/queryByRoom', fields, 'wutip')
    if (unloaded || !success(reply)) return
    const rows = rowsIn(reply.data)
    const next = nextPage(reply.data, rows, pageNum, pageSize)
    return { rows: oldestFirst(rows), next: next > pageNum ? next : 0 }
  }

  /** Reads from the newest page back to the given message. */
  async function readSince(newest?: ShownMessage) {
    const rows: ChatRoomMessage[] = []
    for (let pageNum = 1; ;) {
      const read = await readPage(pageNum)
      if (!read) return
      rows.unshift(...read.rows)
      if (!newest || !read.next || reaches(read.rows, newest)) return { rows, next: read.next }
      pageNum = read.next
    }
  }

  function markRead(rows: ChatRoomMessage[]) {
    if (!page.visible || !currentUserId) return
    for (const messageIds of unreadBatches(rows, currentUserId))
      void postJson('/client/chatRoom/read', { roomId: roomId.value, messageIds }, 'organizeNo')
  }

  function goToBottom() {
    if (historyLoading.value) pendingBottomJump = true
    else void scroll.toBottom()
  }

  function takeNewest(rows: ChatRoomMessage[], next: number, newest?: ShownMessage) {
    const known = new Set(messages.value.map(({ id }) => id))
    messages.value = mergeMessages(messages.value, shown(rows))
    markRead(rows)
    if (!newest) return void (historyPage.value = next)
    if (historyPage.value) historyPage.value = next && Math.max(historyPage.value, next)
    if (scroll.isAtBottom.value) return
    scroll.newMessageCount.value += messages.value.filter(
      ({ id, side, sendMillis }) => !known.has(id) && side === 'peer' && sendMillis >= newest.sendMillis,
    ).length
  }

  /** A poll leaves the reader's place alone; every other load ends at the bottom. */
  async function loadLatest({ poll = false } = {}) {
    if (!roomId.value || latestLoading) return
    latestLoading = true
    const newest = messages.value.at(-1)
    const read = await readSince(newest)
    latestLoading = false
    state.value = read || state.value === 'ready' ? 'ready' : 'failed'
    if (read) {
      takeNewest(read.rows, read.next, newest)
      if (!poll || !newest) goToBottom()
    }
    if (!loadFollows) return
    loadFollows = false
    await loadLatest()
  }

  /** A load that is under way may have been answered before the message arrived, so another one follows it. */
  function loadAfterSend() {
    if (latestLoading) loadFollows = true
    else void loadLatest()
  }

  async function loadHistory() {
    const oldest = messages.value[0]
    if (!oldest || historyLoading.value || !historyPage.value) return
    historyLoading.value = true
    scroll.isAtBottom.value = false
    const read = await readPage(historyPage.value)
    if (read) {
      markRead(read.rows)
      await scroll.keepPlace(oldest.id, () => {
        messages.value = mergeMessages(shown(read.rows), messages.value)
        historyPage.value = read.next
      })
    }
    historyLoading.value = false
    if (pendingBottomJump) goToBottom()
    pendingBottomJump = false
  }

  return { messages, state, historyPage, historyLoading, loadLatest, loadAfterSend, loadHistory, goToBottom }
}
