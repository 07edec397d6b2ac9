import type { BookList } from '@/knowledge/shared/bookList'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import type { Db } from '../framework/records'
import { get, paged, post, refuse, remove, type Call } from '../framework/routes'

type Kind = 'bookNotes' | 'bookReviews' | 'bookLists'
type Fields = Record<string, string>

/** What wasn't asked for lets everything through. */
export const fits = (asked: string, value: unknown) => !asked || asked === String(value)

export const isPublic = ({ privacyStatus, status }: Db[Kind][number]) => privacyStatus === 2 && status !== 3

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

/** Tabs by their codes: 1 the most liked first, 3 the most read, 4 only what many like; else the newest. */
function inOrder<Post extends Listed>(posts: Post[], queryType: string) {
  if (queryType === '4')
    return posts.filter(({ likesNum = 0 }) => likesNum >= 100).sort(mostFirst('likesNum'))
  const order = { 1: mostFirst('likesNum'), 3: mostFirst('browseNum') }[queryType]
  return posts.toSorted(order ?? newestFirst)
}

/** Everybody's public posts at one path, the reader's own at another. */
export function answerLists<Name extends Kind>(
  name: Name,
  [all, own]: [string, string],
  asked: (post: Db[Name][number], fields: Fields) => boolean,
  rowOf: (db: Db, post: Db[Name][number]) => BookNote | BookReviews | BookList,
) {
  const answer = ({ db, fields }: Call, seen: (post: Db[Kind][number]) => boolean) => {
    const posts = (db[name] as Db[Name][number][]).filter((post) => seen(post) && asked(post, fields))
    return paged(
      inOrder(posts, fields.queryType).map((post) => rowOf(db, post)),
      fields,
    )
  }
  get(all, (call) => answer(call, isPublic))
  get(own, (call) => {
    const { userId } = call.user
    // A profile names its reader, of whom others see only what is public.
    const author = call.fields.userId || userId
    return answer(call, (post) => post.userId === author && (author === userId || isPublic(post)))
  })
}

/** Authors delete their own posts, and nobody else does. */
export function answerDelete(path: string, name: Kind) {
  post(path, ({ db, user, fields }) => {
    const posts: Db[Kind][number][] = db[name]
    const found = fields.ids.split(',').map((id) => posts.find((post) => post.id === id))
    if (found.some((post) => post?.userId !== user.userId)) refuse('内容不存在或已删除')
    for (const post of found) remove(posts, post!)
  })
}
