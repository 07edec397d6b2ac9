import { records } from '../framework/records'
import { get } from '../framework/routes'

declare module '../framework/records' {
  interface Db {
    unreadMessages: UnreadMessages[]
  }
}

interface UnreadMessages {
  userId: string
  order: number
  afterSale: number
  platform: number
  chats: number
}

records('unreadMessages', () => [{ userId: 'U1001', order: 1, afterSale: 0, platform: 1, chats: 1 }])

get('/client/personalBookstore/notifications/unread', ({ db, user }) => {
  const unread = db.unreadMessages.find(({ userId }) => userId === user.userId)
  return { order: unread?.order ?? 0, afterSale: unread?.afterSale ?? 0, platform: unread?.platform ?? 0 }
})
