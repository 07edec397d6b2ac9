import { get } from '../framework/routes'

get(
  '/client/chatRoom/unread',
  ({ db, user }) => db.unreadMessages.find(({ userId }) => userId === user.userId)?.chats ?? 0,
)
