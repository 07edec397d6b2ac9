// The chats between buyers and sellers: their records, and who may enter a room.
import { messageTypes } from '@/study/room/messages/chatMessage'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { refuse, type Call } from '../framework/routes'
import { timeText } from '../framework/time'

declare module '../framework/records' {
  interface Db {
    chatRooms: ChatRoom[]
  }
}

export interface ChatMessage {
  id: string
  senderUserId: string
  receiverUserId: string
  /** See `messageTypes`; here as text. */
  messageType: string
  content: string
  sendTime: string
  readTime: string | null
}

interface ChatRoom {
  id: string
  /** The buyer first. */
  members: [string, string]
  createTime: string
  /** Oldest first. */
  messages: ChatMessage[]
}

export const peerIn = ({ members: [one, other] }: ChatRoom, userId: string) => (one === userId ? other : one)

export const roomsOf = (db: Db, userId: string) =>
  db.chatRooms.filter(({ members }) => members.includes(userId))

/** The request's room; it doesn't exist for anybody but its two people. */
export const ownRoom = ({ db, user, fields }: Call) =>
  roomsOf(db, user.userId).find(({ id }) => id === fields.roomId) ?? refuse('会话不存在')

export const unreadIn = ({ messages }: ChatRoom, userId: string) =>
  messages.filter(({ receiverUserId, readTime }) => receiverUserId === userId && !readTime)

export function say(room: ChatRoom, senderUserId: string, content: string, given?: Partial<ChatMessage>) {
  room.messages.push({
    id: newId('XX'),
    senderUserId,
    receiverUserId: peerIn(room, senderUserId),
    messageType: String(messageTypes.text),
    content,
    sendTime: timeText(),
    readTime: null,
    ...given,
  })
}

/** 林间's chats. The other user and 林间 speak in turn; "@" marks a picture. Only the very first chat ends unread. */
const talks: [peer: string, minutesAgo: number, lines: string[]][] = [
  ['U1004', 25, ['你好，《瓦尔登湖》还在吗？', '在的，只翻过一遍，没有笔记和划线。', '可以到店自提吗？']],
  ['U1002', 3000, ['书已经包好了，明天一早寄出。', '好的，能先看看书脊吗？', '@listing-1', '好的，谢谢']],
]

records('chatRooms', (db, random) =>
  talks.map(([peer, minutesAgo, lines], place) => {
    const timeOfLine = (at: number) => timeText(db.madeAt - (minutesAgo - at * 2) * 60_000)
    const room: ChatRoom = {
      id: newId('LT', random),
      members: [peer, 'U1001'],
      createTime: timeOfLine(0),
      messages: [],
    }
    lines.forEach((line, at) =>
      say(room, room.members[at % 2]!, line.replace(/^@/, ''), {
        id: newId('XX', random),
        messageType: String(line.startsWith('@') ? messageTypes.picture : messageTypes.text),
        sendTime: timeOfLine(at),
        readTime: !place && at === lines.length - 1 ? null : timeOfLine(at + 1),
      }),
    )
    return room
  }),
)
