import { shallowReactive, shallowRef } from 'vue'
import { latest } from '@/foundation/async/latest'
import { useAction } from '@/foundation/async/useAction'
import { getData, postJson, success, type Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import type { NoticeCategory, StudyNotification } from '../../common/studyNotification'
import { useStudyList } from '../../common/useStudyList'
import type { ChatRoom } from './chatRoom'
import { markNoticesRead, noticeCategories, queryNotices, queryUnreadNotices } from './notices'

export function useMessageCentre() {
  /** Missing until the server has answered, empty where there is none. */
  const latestNotices = shallowReactive<Partial<Record<NoticeCategory, StudyNotification>>>({})
  const unread = shallowRef<Partial<Record<NoticeCategory, unknown>>>({})
  const chats = useStudyList<ChatRoom>(
    (pageNum, pageSize) => getData<Rows<ChatRoom>>('/client/chatRoom/query', { pageNum, pageSize }, 'wutip'),
    { pageSize: 30 },
  )

  const noticeLoaders = noticeCategories.map(({ key }) => {
    const newest = latest()
    return async () => {
      const reply = await newest(queryNotices(key, 1, 1))
      if (success(reply)) latestNotices[key] = rowsIn(reply.data)[0] ?? {}
      else if (reply) latestNotices[key] ??= {}
    }
  })

  const newestCounts = latest()
  async function loadUnread() {
    const reply = await newestCounts(queryUnreadNotices())
    if (success(reply)) unread.value = reply.data ?? {}
  }

  function loadCountsAndChats() {
    void loadUnread()
    void chats.reload()
  }

  function load() {
    for (const loadNotice of noticeLoaders) void loadNotice()
    loadCountsAndChats()
  }

  async function markStepByStep() {
    for (const { key } of noticeCategories) if (!success(await markNoticesRead(key, 'wutip'))) return
    await postJson('/client/chatRoom/readAll')
  }

  const markAllRead = useAction(() => markStepByStep().then(loadCountsAndChats))

  return { latestNotices, unread, chats, load, markAllRead }
}
