// Notes, reviews and booklists as lists show them, and what their authors do with them.
import type { BookList } from '@/knowledge/shared/bookList'
import type { BookNote } from '@/knowledge/shared/bookNote'
import type { BookReviews } from '@/knowledge/shared/bookReviews'
import { newId } from './framework/ids'
import type { Db } from './framework/records'
import { get, paged, post, refuse, remove, type Call } from './framework/routes'
import { timeText } from './framework/time'
import type { OrderNote } from './orderNote'
import { titleOf } from './records/titles'
import { faceOf } from './records/users'

type Kind = 'bookNotes' | 'bookReviews' | 'bookLists'
type Fields = Record<string, string>

/** What wasn't asked for lets everything through. */
const fits = (asked: string, value: unknown) => !asked || asked === String(value)

const isPublic = ({ privacyStatus, status }: Db[Kind][number]) => privacyStatus === 2 && status !== 3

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
function answerLists<Name extends Kind>(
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
    return answer(call, (post) => post.userId === userId)
  })
}

answerLists(
  'bookNotes',
  ['/client/bookNote/query', '/client/bookNote/queryCurrentUserNote'],
  (note, { noteType, categoryId, title }) =>
    // The page of a title shows what readers have noted, not their excerpts.
    fits(noteType || (categoryId && '1'), note.noteType) &&
    fits(categoryId, note.categoryId) &&
    (note.title + note.comment).includes(title),
  (db, note): BookNote => ({ ...note, ...faceOf(db, note.userId) }),
)

answerLists(
  'bookReviews',
  ['/client/bookReviews/query', '/client/bookReviews/queryCurrentUserReviews'],
  (review, { categoryId, comment }) =>
    fits(categoryId, review.categoryId) && review.comment.includes(comment),
  (db, review): BookReviews => ({ ...review, ...faceOf(db, review.userId) }),
)

answerLists(
  'bookLists',
  ['/client/bookList/query', '/client/bookList/queryCurrentUserBookList'],
  (list, { listType, title }) => fits(listType, list.listType) && list.title.includes(title),
  (db, list): BookList => {
    const books = db.bookListItems.filter(({ bookListId }) => bookListId === list.id)
    const covers = books.map(({ categoryId }) => `${titleOf(db, categoryId)?.smallImgId ?? ''},`)
    const finishReadNum = books.filter(({ readStatus }) => readStatus === 2).length
    return {
      ...list,
      ...faceOf(db, list.userId),
      imageId: covers.join(''),
      itemNum: books.length,
      finishReadNum,
    }
  },
)

const publicReviews = (db: Db, categoryId: string) =>
  db.bookReviews.filter((review) => isPublic(review) && review.categoryId === categoryId)

/** What the readers of a title think of it on average; nothing before the first review. */
export function ratingOf(db: Db, categoryId: string) {
  const reviews = publicReviews(db, categoryId)
  return reviews.length ? reviews.reduce((sum, { rating }) => sum + rating, 0) / reviews.length : undefined
}

get('/client/bookReviews/queryReviewsRatingDistribution', ({ db, fields }) => {
  const reviews = publicReviews(db, fields.categoryId)
  return ([2, 4, 6, 8, 10] as const).flatMap((rating) => {
    const count = reviews.filter((review) => review.rating === rating).length
    return count ? { rating, count } : []
  })
})

/** Reviews a title, or changes the review: a reader has one for each title. */
function writeReview({ db, user: { userId }, fields }: Call) {
  const { id, categoryId, comment } = fields
  const known = db.bookReviews.find((review) =>
    id ? review.id === id : review.userId === userId && review.categoryId === categoryId,
  )
  if (id && known?.userId !== userId) refuse('书评不存在或已删除')
  const rating = ([2, 4, 6, 8, 10] as const).find((value) => value === Number(fields.rating))
  if (!rating) refuse('您还未评分')
  if (!comment.trim()) refuse('请输入内容')
  const { categoryName, author, smallImgId } =
    titleOf(db, known?.categoryId ?? categoryId) ?? refuse('图书不存在')
  const privacyStatus = ([1, 2, 3] as const).find((value) => value === Number(fields.privacyStatus)) ?? 2
  const review = {
    id: newId('BR'),
    userId,
    ...{ categoryId, categoryName, author, smallImgId },
    ...{ likesNum: 0, browseNum: 0 },
    ...known,
    ...{ rating, comment, privacyStatus, privacyScope: fields.privacyScope },
    ...{ status: 2 as const, rejectionReason: '', createTime: known?.createTime ?? timeText() },
  }
  if (known) Object.assign(known, review)
  else db.bookReviews.push(review)
  return review
}
post('/client/bookReviews/add', writeReview)
post('/client/bookReviews/update', writeReview)

/** Authors delete their own posts, and nobody else does. */
function answerDelete(path: string, name: Kind) {
  post(path, ({ db, user, fields }) => {
    const posts: Db[Kind][number][] = db[name]
    const found = fields.ids.split(',').map((id) => posts.find((post) => post.id === id))
    if (found.some((post) => post?.userId !== user.userId)) refuse('内容不存在或已删除')
    for (const post of found) remove(posts, post!)
  })
}

answerDelete('/client/bookNote/delete', 'bookNotes')
answerDelete('/client/bookReviews/delete', 'bookReviews')
answerDelete('/client/bookList/delete', 'bookLists')

/** Every row carries the id of its attachment, so the file itself asks who wants it: it may have a price. */
export function mayFetch({ db, visitor }: Call, id: string) {
  const note = db.bookNotes.find(({ fileId }) => fileId === id)
  if (!note || note.paymentType === 1) return true
  const reader = visitor?.userId
  const isPaid = ({ paid, noteId, userId }: OrderNote) => paid && noteId === note.id && userId === reader
  return note.userId === reader || db.orderNotes.some(isPaid)
}
