import { isMembersOnly } from '@/foundation/records/bookWarehouse'
import type { BookList } from '@/knowledge/shared/bookList'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import { hasJoined } from '@/organisations/shared/membershipStatus'
import { isForCircle, isRejected, privacyStatus } from '@/shell/cards/knowledgeCards'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, remove, type Call } from '../framework/routes'
import { isAdminOf, memberOf } from '../organisations/members'
import { faceOf } from '../records/users'

export type Kind = 'bookNotes' | 'bookReviews' | 'bookLists' | 'clockIns'
type Fields = Record<string, string>

export type Post = Db[Kind][number]

export const isPublic = (post: Post) => post.privacyStatus === privacyStatus.public && !isRejected(post)

/** The organisation or pavilion to which a post is limited. */
const circleOf = (post: Post) => (isForCircle(post) && 'privacyScope' in post ? post.privacyScope : '')

function isInCircle(db: Db, userId: string | undefined, circle: string) {
  const pavilion = db.pavilions.find(({ warehouseCode }) => warehouseCode === circle)
  if (!pavilion) return !!memberOf(db, userId, circle)
  // The circle of a public pavilion is open to all its readers.
  if (!isMembersOnly(pavilion)) return true
  return db.warehouseMembers.some(
    (row) => row.userId === userId && row.warehouseCode === circle && hasJoined(row),
  )
}

/** A private or refused post is its author's alone. */
export function mayRead(db: Db, userId: string | undefined, post: Post) {
  if (post.userId === userId || isPublic(post)) return true
  return !isRejected(post) && !!circleOf(post) && isInCircle(db, userId, circleOf(post))
}

/** A post that the caller may not read doesn't exist for them. */
export function readablePost<Name extends Kind>({ db, visitor }: Call, name: Name, id: string) {
  const post = (db[name] as Db[Name][number][]).find((one) => one.id === id)
  return post && mayRead(db, visitor?.userId, post) ? post : refuse('内容不存在或已删除')
}

export const likeOf = (db: Db, userId: string | undefined, likedId: string) =>
  db.likes.find((like) => like.userId === userId && like.likedId === likedId)

interface Listed {
  updateTime?: string
  createTime?: string
  likesNum?: number
  browseNum?: number
}

const newestFirst = (one: Listed, other: Listed) =>
  (other.updateTime ?? other.createTime ?? '').localeCompare(one.updateTime ?? one.createTime ?? '')

const mostFirst = (name: 'likesNum' | 'browseNum') => (one: Listed, other: Listed) =>
  (other[name] ?? 0) - (one[name] ?? 0)

/**
 * Tabs by their codes: 1 and 2 the most liked first, 3 the most read, 4 only what many like (or, of one reader's
 * posts, the most liked first); else the newest.
 */
function inOrder<Row extends Listed>(posts: Row[], queryType: string, ofAll: boolean) {
  if (queryType === '4')
    return posts.filter(({ likesNum = 0 }) => !ofAll || likesNum >= 100).sort(mostFirst('likesNum'))
  const order = { 1: mostFirst('likesNum'), 2: mostFirst('likesNum'), 3: mostFirst('browseNum') }[queryType]
  return posts.toSorted(order ?? newestFirst)
}

const likedPaths = {
  bookNotes: '/client/bookNoteLike/query',
  bookReviews: '/client/bookReviewsLike/query',
  bookLists: '/client/bookListLike/query',
}

/** Everybody's public posts at one path, the reader's own at another, and those that the reader likes. */
export function answerLists<Name extends keyof typeof likedPaths>(
  name: Name,
  [all, own]: [string, string],
  asked: (post: Db[Name][number], fields: Fields) => boolean,
  rowOf: (db: Db, post: Db[Name][number]) => BookNote | BookReviews | BookList,
) {
  const answer = ({ db, visitor, fields }: Call, seen: (post: Post) => boolean, ofAll = false) => {
    const posts = (db[name] as Db[Name][number][]).filter((post) => seen(post) && asked(post, fields))
    const rows = inOrder(posts, fields.queryType, ofAll).map((post) => ({
      ...rowOf(db, post),
      like: !!likeOf(db, visitor?.userId, post.id),
    }))
    return paged(rows, fields)
  }
  get(all, (call) => {
    if (call.fields.followUserFlag !== 'true') return answer(call, isPublic, true)
    const { userId } = call.user
    const followed = call.db.follows.filter((row) => row.userId === userId).map((row) => row.beFollowUserId)
    return answer(call, (post) => isPublic(post) && followed.includes(post.userId), true)
  })
  get(likedPaths[name], (call) => {
    const { db, user } = call
    return answer(call, (post) => !!likeOf(db, user.userId, post.id) && mayRead(db, user.userId, post))
  })
  get(own, (call) => {
    const { userId } = call.user
    // A profile names its reader, of whom others see only what is public.
    const author = call.fields.userId || userId
    return answer(call, (post) => post.userId === author && (author === userId || isPublic(post)))
  })
}

/** A note, review or clock-in on its own page; each reading by somebody else counts as a view. */
export function answerDetail(path: string, name: Exclude<Kind, 'bookLists'>) {
  get(path, (call) => {
    const { db, visitor, fields } = call
    const post = readablePost(call, name, fields.id)
    const row = { ...post, ...faceOf(db, post.userId), like: !!likeOf(db, visitor?.userId, post.id) }
    if (post.userId !== visitor?.userId) post.browseNum++
    return row
  })
}

/** Authors delete their own posts, and an organisation's administrators those of its circle. */
export function answerDelete(path: string, name: Kind) {
  post(path, ({ db, user, fields }) => {
    const posts: Db[Kind][number][] = db[name]
    const found = fields.ids.split(',').map((id) => posts.find((post) => post.id === id))
    const mayDelete = (post?: Post) =>
      post && (post.userId === user.userId || isAdminOf(db, user.userId, circleOf(post)))
    if (!found.every(mayDelete)) refuse('内容不存在或已删除')
    for (const post of found) remove(posts, post!)
  })
}
