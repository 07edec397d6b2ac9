import { computed, ref } from 'vue'
import { latest } from '@/foundation/async/latest'
import { countOf } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { noticeCategories, queryUnreadNotices } from '../messages/notices'

/** Unread notices and chat messages together. A count that fails to load keeps its last value. */
export function useUnreadCount() {
  const [newestNotices, newestChat] = [latest(), latest()]
  const notificationUnreadCount = ref(0)
  const chatUnreadCount = ref(0)

  async function loadNotices() {
    const reply = await newestNotices(queryUnreadNotices())
    if (!success(reply)) return
    notificationUnreadCount.value = noticeCategories.reduce(
      (sum, { key }) => sum + countOf(reply.data?.[key]),
      0,
    )
  }

  async function loadChat() {
    const reply = await newestChat(getData('/client/chatRoom/unread', {}, 'wutip'))
    if (success(reply)) chatUnreadCount.value = countOf(reply.data)
  }

  return {
    unreadCount: computed(() => notificationUnreadCount.value + chatUnreadCount.value),
    loadUnread: () => Promise.all([loadNotices(), loadChat()]),
  }
}
