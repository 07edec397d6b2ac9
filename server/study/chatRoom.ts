/*
 * Lists a user's chat rooms, opens new ones and marks messages as read. The counts and both read
 * routes take their messages from `unreadIn`, so they agree on what is unread. The order of a
 * room's two members matters: the second is the one who sells, and the list takes the room's name
 * from that.
 */
import { isPicture } from '@/study/room/messages/chatMessage'
import type { ChatRoom } from '@/study/room/messages/chatRoom'
import { newId } from '../framework/ids'
import { get, paged, post, refuse } from '../framework/routes'
import { timeText } from '../framework/time'
import { ownRoom, peerIn, roomsOf, unreadIn, type ChatMessage } from './chats'
import { studyOf } from './studies'

/**
 * Writes to the messages themselves, so it needs the stored objects and not copies.
 */
function markRead(messages: ChatMessage[]) {
  for (const message of messages) message.readTime = timeText()
}

get('/client/chatRoom/unread', ({ db, user: { userId } }) =>
  roomsOf(db, userId).reduce((sum, room) => sum + unreadIn(room, userId).length, 0),
)

get('/client/chatRoom/query', ({ db, user, fields }) => {
  const rooms = roomsOf(db, user.userId).map((room) => {
    const peerUserId = peerIn(room, user.userId)
    const peer = db.users.find(({ userId }) => userId === peerUserId)
    const last = room.messages.at(-1)
    // Only a peer in the second place appears under the name of his study. A buyer appears under
    // his own name, even if he has a study.
    return {
      id: room.id,
      peerUserId,
      roomName: (peerUserId === room.members[1] && studyOf(db, peerUserId)?.bookstoreName) || peer?.userName,
      userImage: peer?.userImage,
      lastMessageContent: last && isPicture(last) ? '[图片]' : last?.content,
      unreadCount: unreadIn(room, user.userId).length,
      lastMessageSendTime: last?.sendTime,
      createTime: room.createTime,
    } satisfies ChatRoom
  })
  // A room without messages is placed by its creation, so a new one isn't lost at the end.
  const timeOf = (room: (typeof rooms)[number]) => room.lastMessageSendTime ?? room.createTime
  return paged(
    rooms.sort((one, other) => timeOf(other).localeCompare(timeOf(one))),
    fields,
  )
})

post('/client/chatRoom/add', ({ db, user, fields }) => {
  if (fields.userId === user.userId) refuse('不能和自己聊天')
  if (!db.users.some(({ userId }) => userId === fields.userId)) refuse('用户不存在')
  // Two users share one room, whichever of them opened it, so asking again gives the same id.
  const known = roomsOf(db, user.userId).find(({ members }) => members.includes(fields.userId))
  if (known) return { id: known.id }
  const id = newId('LT')
  // One order in which the caller sold to the other is enough to put him second. Otherwise he
  // takes the buyer's place.
  const isSeller = db.studyOrders.some(
    ({ sellerUserId, buyerUserId }) => sellerUserId === user.userId && buyerUserId === fields.userId,
  )
  const members: [string, string] = isSeller ? [fields.userId, user.userId] : [user.userId, fields.userId]
  db.chatRooms.push({ id, members, createTime: timeText(), messages: [] })
  return { id }
})

post<{ messageIds?: string[] }>('/client/chatRoom/read', (call) => {
  const ids = call.body.messageIds ?? []
  if (ids.length > 100) refuse('一次最多标记100条消息')
  // Ids that are unknown, already read or from another room are passed over without an error.
  markRead(unreadIn(ownRoom(call), call.user.userId).filter(({ id }) => ids.includes(id)))
})

post('/client/chatRoom/readAll', ({ db, user: { userId } }) =>
  markRead(roomsOf(db, userId).flatMap((room) => unreadIn(room, userId))),
)
