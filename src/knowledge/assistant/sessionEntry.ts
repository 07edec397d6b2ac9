import { momentOf, time } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'

/** A stored message of the conversation with the assistant. */
export interface ChatMessage {
  /** "system" for an answer */
  userId: string
  /** An answer is Markdown. */
  content: string
  createTime: string
  /** "1" opened a session, "2" continued one */
  firstMessageType: '1' | '2'
}

/** One block of the conversation on the screen. */
export interface SessionEntry {
  key: number
  kind: 'time' | 'user' | 'welcome' | 'answer'
  /** For an answer HTML, empty until its first chunk; else plain text. */
  content: string
  createTime: string
  /** The Markdown of an answer. */
  copyContent?: string
  /** Of a question. */
  sendStatus?: 'sending' | 'sent'
}

/** A pause of more than this ends a session. */
export const sessionPause = 300_000
const separatorPause = 600_000
const sessionLength = 10_000

const welcomeText = 'Hi，我是你的阅读小助手Tomelark，共享、借阅、买卖图书的问题都可以找我咨询哦，快来聊聊吧！'

/** "2025-3-7 09:05:02": the server gets this form as the history cursor. */
export const getTimeNow = () => time('', 'jie').replace(/\/0?/g, '-')

let lastKey = 0

export const newEntry = (
  kind: SessionEntry['kind'],
  content: string,
  createTime = getTimeNow(),
): SessionEntry => ({ key: ++lastKey, kind, content, createTime })

export const separator = (createTime = getTimeNow()) => newEntry('time', createTime, createTime)
export const welcome = (createTime?: string) => newEntry('welcome', welcomeText, createTime)

export const isOver = (createTime: string) => Date.now() - momentOf(createTime) > sessionPause

export function needsSeparator(list: readonly SessionEntry[]) {
  const last = list.filter(({ kind }) => kind === 'time').at(-1)
  return !last || Date.now() - momentOf(last.createTime) > separatorPause
}

export function isSessionFull(list: readonly SessionEntry[]) {
  const length = list.reduce((sum, { kind, content }) => (kind === 'welcome' ? 0 : sum) + content.length, 0)
  return length > sessionLength
}

/** The chunks before the first gap. */
export function getFirstEmptyData(slots: readonly (string | undefined)[]) {
  const gap = slots.findIndex((slot) => slot === undefined)
  return gap < 0 ? slots : slots.slice(0, gap)
}

export const opensSession = ({ firstMessageType }: { firstMessageType?: string | null }) =>
  Number(firstMessageType) === 1

/** Stored messages, newest first, as entries in reading order. */
export async function entriesOf(
  rows: readonly Sparse<ChatMessage>[],
  render: (markdown: string) => Promise<string>,
) {
  const entries: SessionEntry[] = []
  for (const row of rows) {
    const { userId, content, createTime } = row
    const at = createTime ?? ''
    if (content && userId === 'system')
      entries.unshift({ ...newEntry('answer', await render(content), at), copyContent: content })
    else if (content) entries.unshift({ ...newEntry('user', content, at), sendStatus: 'sent' })
    if (opensSession(row)) entries.unshift(separator(at), welcome(at))
  }
  return entries
}

export const sourceOf = ({ copyContent, content }: SessionEntry) => copyContent || content

/** What leaves the app says that it was generated. */
export function getCopyContent(entry: SessionEntry) {
  const text = sourceOf(entry)
  return entry.kind === 'answer' && text ? `【AI 生成内容】\n${text}` : text
}
