import { ref, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { countOf } from '@/foundation/money'
import { getData, success } from '@/foundation/request'
import { store } from '@/foundation/store'
import { getStorage } from '@/phone/storage'
import { askedOnce } from '@/foundation/async/askedOnce'

interface Notices {
  order?: number
  afterSale?: number
  platform?: number
}

/** How many notices and chat messages wait for the reader. */
export function useMessageUnread() {
  const messageUnreadCount = ref(0)
  const newest = latest()

  const loadMessageUnread = askedOnce(async () => {
    if (!store.loginStatus || !getStorage('token')) {
      newest.drop()
      messageUnreadCount.value = 0
      return
    }
    const replies = await newest(
      Promise.all([
        getData<Notices>('/client/personalBookstore/notifications/unread', {}, 'background'),
        getData<number>('/client/chatRoom/unread', {}, 'wutip'),
      ]),
    )
    const [notices, chats] = replies ?? []
    // When either request fails, the previous count stays.
    if (!store.loginStatus || !success(notices) || !success(chats)) return
    const { order, afterSale, platform } = notices.data ?? {}
    messageUnreadCount.value = [order, afterSale, platform, chats.data]
      .map(countOf)
      .reduce((sum, count) => sum + count, 0)
  })

  watch(() => store.loginStatus, loadMessageUnread)
  return { messageUnreadCount, loadMessageUnread }
}
