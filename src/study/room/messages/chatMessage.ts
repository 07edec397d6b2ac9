import { dateMillis, type DateText } from '@/foundation/format/dates'
import { imageAddress } from '@/foundation/format/images'
import type { Sparse } from '@/foundation/records/sparse'
import { mergeRows } from '@/foundation/request/paging'
import type { Code } from '@/foundation/status/orderStates'
import { isSameDay, messageTime } from '../../common/dateTexts'

export type ChatRoomMessage = Sparse<{
  id: Code
  senderUserId: Code
  receiverUserId: Code
  /** See `messageTypes`. */
  messageType: Code
  /** The text, or the picture's id. */
  content: string
  sendTime: DateText
  readTime: DateText
}>

export const messageTypes = { text: 1, picture: 3 } as const

export const isPicture = ({ messageType }: ChatRoomMessage) => Number(messageType) === messageTypes.picture

export interface ShownMessage {
  id: string
  /** 0 when the send time can't be read. */
  sendMillis: number
  side: 'self' | 'peer'
  type: 'text' | 'image'
  content: string
}

export function shownMessage(row: ChatRoomMessage, currentUserId: string): ShownMessage {
  const isImage = isPicture(row)
  return {
    id: String(row.id),
    sendMillis: dateMillis(row.sendTime),
    side: String(row.senderUserId) === currentUserId ? 'self' : 'peer',
    type: isImage ? 'image' : 'text',
    content: isImage ? imageAddress(row.content) : String(row.content ?? ''),
  }
}

/** Send times have whole seconds, so a page's own direction decides among messages of the same second. */
export const oldestFirst = (page: ChatRoomMessage[]) =>
  dateMillis(page[0]?.sendTime) < dateMillis(page.at(-1)?.sendTime) ? page : [...page].reverse()

/** By send time; of two messages with one id, that of `later` stays. */
export const mergeMessages = (earlier: ShownMessage[], later: ShownMessage[]) =>
  mergeRows(earlier, later).sort((one, other) => one.sendMillis - other.sendMillis)

/** Whether a page goes back past the newest shown message, so that nothing between them is missing. */
export const reaches = (page: ChatRoomMessage[], { id, sendMillis }: ShownMessage) =>
  page.some((row) => String(row.id) === id) &&
  (!sendMillis || page.some((row) => dateMillis(row.sendTime) < sendMillis))

const labelGap = 300_000

export function timeLabel({ sendMillis }: ShownMessage, before?: ShownMessage) {
  if (!sendMillis) return ''
  const earlier = before?.sendMillis
  return earlier && sendMillis - earlier < labelGap && isSameDay(earlier, sendMillis)
    ? ''
    : messageTime(sendMillis)
}

const markLimit = 100

/** The ids of the unread messages that the user received, in batches of one call each. */
export function unreadBatches(rows: ChatRoomMessage[], userId: string) {
  const unread = rows.filter(
    (row) =>
      row.id && !row.readTime && String(row.receiverUserId) === userId && String(row.senderUserId) !== userId,
  )
  const ids = [...new Set(unread.map(({ id }) => id))]
  return Array.from({ length: Math.ceil(ids.length / markLimit) }, (_, at) =>
    ids.slice(at * markLimit, (at + 1) * markLimit),
  )
}
