import { createdOnceEach } from '@/foundation/async/createdOnceEach'
import { momentOf, time, type DateText } from '@/foundation/format/dates'
import type { Sparse } from '@/foundation/records/sparse'
import {
  authorization,
  encodeFields,
  getData,
  parseReply,
  postJson,
  success,
  tellRefusal,
} from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { settings } from '@/foundation/settings'
import { store } from '@/foundation/store'
import { fetchWithin } from '@/phone/network'
import { getStorage } from '@/phone/storage'
import { targetTypes } from './targetTypes'

/** The content that is commented on. */
export interface Target {
  targetId: string
  targetType: string
}

type CommentId = string | number

/** An answer's place: the comment that began the thread, and the one that is answered. */
export interface ThreadLink {
  rootId: CommentId
  parentId: CommentId
}

export type UserComment = Sparse<
  ThreadLink & {
    id: CommentId
    userId: string | number
    userName: string
    userAvatar: string
    content: string
    /** Stands in for `content`. */
    comment: string
    createTime: string
    province: string
    /** Stands in for `province`. */
    location: string
    replyUserName: string
    replyCount: number | string
    /** Answers that a root comment, or a reply, may bring along. */
    replies: UserComment[]
    nestedReplies: UserComment[]
  }
>

export const pageSize = 10

export function targetOf(bizId: unknown, type: unknown): Target | undefined {
  const targetId = String(bizId ?? '')
  const targetType = Object.values(targetTypes).find((known) => known === String(type))
  return targetId && targetType ? { targetId, targetType } : undefined
}

export function isOwn({ userId }: UserComment) {
  // Storage isn't reactive; reading the login status redraws the delete marks after a login.
  void store.loginStatus
  return !!userId && String(userId) === String(getStorage('userId'))
}

/** An answer names whom it answers, unless that is the author of the thread's first comment. */
export function showReplyTo({ replyUserName, parentId, rootId }: UserComment, root: UserComment) {
  if (!replyUserName) return false
  return parentId && rootId ? String(parentId) !== String(rootId) : replyUserName !== root.userName
}

export function formatTime(text: DateText, now = Date.now()) {
  const minutes = Math.floor((now - momentOf(text)) / 60_000)
  if (Number.isNaN(minutes)) return text ?? ''
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `${hours}小时前`
  const days = Math.floor(hours / 24)
  return days < 30 ? `${days}天前` : time(text, 'day').slice(5)
}

type CommentPage = Sparse<Record<'list' | 'records' | 'rows', UserComment[]>> | UserComment[]

/** A page of root comments, or with `link` of answers; undefined when it could not be read. */
export async function queryComments(target: Target, pageNum: number, link?: ThreadLink) {
  const fields = { pageNum, pageSize, ...target, ...link }
  const reply = await getData<CommentPage>('/client/userComment/query', fields)
  if (!success(reply)) return undefined
  const { data } = reply
  return rowsIn(Array.isArray(data) ? data : (data?.list ?? data?.records ?? data?.rows))
}

/** The number of comments on all levels; undefined when it could not be read. */
export async function queryCount(target: Target) {
  const reply = await getData<number | string>('/client/userComment/queryCount', target)
  return success(reply) ? Number(reply.data) || 0 : undefined
}

const add = createdOnceEach(
  (comment: Target & { content: string }) => postJson<UserComment>('/client/userComment/add', comment),
  JSON.stringify,
)

/** The accepted comment as it can be shown, however little of it the server returns. */
export async function addComment(
  target: Target,
  content: string,
  link?: ThreadLink,
): Promise<UserComment | undefined> {
  const reply = await add({ ...target, content, ...link })
  if (!success(reply)) return undefined
  const stored = (typeof reply.data === 'object' && reply.data) || {}
  return {
    ...stored,
    userId: stored.userId || getStorage('userId'),
    userName: stored.userName || '我',
    content: stored.content || content,
    createTime: stored.createTime || time('', 'jie'),
  }
}

/** Sent without region and organisation. Says itself why it failed. */
export async function deleteComment(commentId: CommentId) {
  const address = `${settings.api}/client/userComment/delete?${encodeFields({ commentId })}`
  const response = await fetchWithin(60_000, address, { method: 'DELETE', headers: authorization() }).catch(
    () => undefined,
  )
  const reply = await response
    ?.text()
    .then(parseReply)
    .catch(() => undefined)
  if (response?.status === 200 && success(reply)) return true
  tellRefusal({ resultDes: '删除失败', ...reply })
  return false
}
