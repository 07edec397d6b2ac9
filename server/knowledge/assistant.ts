import { frameTypes } from '@/knowledge/assistant/frameTypes'
import { opensSession, type ChatMessage } from '@/knowledge/assistant/sessionEntry'
import { records, type Db } from '../framework/records'
import { get, paged, post, refuse, type Call } from '../framework/routes'
import { timeOf, timeText } from '../framework/time'
import { answerTo } from './assistantAnswers'

declare module '../framework/records' {
  interface Db {
    /** By reader. */
    assistantChats: Record<string, AssistantChat>
    messageReports: { userId: string; reportReason: string; relatedContent: string }[]
  }
}

interface AssistantChat {
  /** Oldest first. */
  messages: ChatMessage[]
  /** The answer that is being streamed. */
  running?: ChatMessage
}

const thinkingSeconds = 0.5
const chunkSeconds = 0.04
const chunkLength = 5

/** Questions whose answer the review withdraws. */
const forbidden = /赌博|盗版/

const message = (userId: string, content: string, at = Date.now(), opens = false): ChatMessage => ({
  userId,
  content,
  createTime: timeText(at),
  firstMessageType: opens ? '1' : '2',
})

records('messageReports', () => [])

records('assistantChats', (db) => {
  const asked = [
    '怎么借书？',
    '怎么共享图书？',
    '鲁迅写过哪些书？',
    '二手书怎么买？',
    '瓦尔登湖讲了什么？',
    '小王子适合大人读吗？',
  ]
  const messages = asked.flatMap((question, place) => {
    const at = db.madeAt - (3 - Math.floor(place / 2)) * 86_400_000 + place * 60_000
    return [
      message('U1001', question, at, place % 2 === 0),
      message('system', answerTo(db, question), at + 5000),
    ]
  })
  return { U1001: { messages } }
})

const chatOf = (db: Db, userId: string) => (db.assistantChats[userId] ??= { messages: [] })

function stream({ db, user: { userId }, server }: Call, question: string) {
  const chat = chatOf(db, userId)
  const characters = [...answerTo(db, question)]
  const answer = (chat.running = message('system', ''))

  function end(frame: object) {
    chat.running = undefined
    server.sockets.tell(userId, frame)
  }

  function next(sequenceNumber: number) {
    if (chat.running !== answer) return
    if (sequenceNumber === 1) chat.messages.push(answer)
    if (forbidden.test(question)) {
      answer.content = '这个问题我无法回答，我们聊聊书吧。'
      return end({ type: frameTypes.replacement, data: { content: answer.content } })
    }
    const content = characters.splice(0, chunkLength).join('')
    if (!content) return end({ type: frameTypes.end })
    answer.content += content
    const extra = JSON.stringify({ sequenceNumber })
    server.sockets.tell(userId, { type: frameTypes.chunk, data: { content, extra } })
    server.timers.after(chunkSeconds, () => next(sequenceNumber + 1))
  }

  server.timers.after(thinkingSeconds, () => next(1))
}

post<{ body?: { content?: string; firstMessageType?: string } }>('/client/capi/chat/msg', (call) => {
  const { db, user } = call
  const sent = call.body.body ?? {}
  const { content } = sent
  if (!content?.trim()) refuse('消息内容不能为空')
  if (!user.mobile) refuse('请先绑定手机号')
  chatOf(db, user.userId).messages.push(message(user.userId, content, Date.now(), opensSession(sent)))
  stream(call, content)
})

get('/client/capi/chat/stopChat', ({ db, user: { userId }, server }) => {
  const chat = chatOf(db, userId)
  if (chat.running) server.sockets.tell(userId, { type: frameTypes.end })
  chat.running = undefined
})

/** With a cursor the page number doesn't count. */
get('/client/capi/chat/query', ({ db, user, fields }) => {
  const { createTimeLessThan: cursor, pageSize } = fields
  const newestFirst = chatOf(db, user.userId).messages.toReversed()
  if (!cursor) return paged(newestFirst, fields)
  return paged(
    newestFirst.filter(({ createTime }) => timeOf(createTime) < timeOf(cursor)),
    { pageSize },
  )
})

get('/client/capi/chat/userLatestMessages', ({ db, user }) => {
  const { messages } = chatOf(db, user.userId)
  const start = messages.findLastIndex(opensSession)
  return messages.slice(Math.max(0, start)).reverse()
})

get('/client/AiShortcutPhrases/query', () =>
  [
    ['推荐好书', '最近有点书荒，给我推荐几本好书吧'],
    ['怎么借书', '怎么借书和还书？'],
    ['共享图书', '我想把家里的书共享出来，该怎么做？'],
    ['聊聊红楼梦', '《红楼梦》讲了什么？'],
    ['鲁迅的作品', '鲁迅写过哪些书？'],
    ['买卖二手书', '怎么买卖二手书？'],
  ].map(([shortcutTitle, shortcutContent]) => ({ shortcutTitle, shortcutContent })),
)

post(
  '/client/userMessageReport/add',
  ({ db, user: { userId }, fields: { reportReason, relatedContent } }) => {
    if (!reportReason.trim()) refuse('请输入举报原因')
    db.messageReports.push({ userId, reportReason, relatedContent })
  },
)
