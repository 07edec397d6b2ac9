import type { DateText } from '@/foundation/format/dates'
import { imageAddress } from '@/foundation/format/images'
import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { chatRowTime } from '../../common/dateTexts'

/** The user's chat with one other user. It doesn't tell who of the two is the seller. */
export type ChatRoom = Sparse<{
  id: Code
  peerUserId: Code
  roomName: string
  userImage: string
  lastMessageContent: string
  unreadCount: Code
  lastMessageSendTime: DateText
  createTime: DateText
}>

export const chatRow = (room: ChatRoom) => ({
  id: String(room.id ?? ''),
  peerUserId: String(room.peerUserId ?? ''),
  name: room.roomName || '用户',
  avatar: imageAddress(room.userImage),
  text: room.lastMessageContent || '暂无消息',
  unreadCount: Number(room.unreadCount) || 0,
  time: chatRowTime(room.lastMessageSendTime || room.createTime),
})

export type ChatRow = ReturnType<typeof chatRow>
