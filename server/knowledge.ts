// Notes, reviews and booklists as lists show them, and what their authors do with them.
import type { BookList } from '@/knowledge/writing/bookList'
import type { BookNote } from '@/knowledge/writing/bookNote'
import type { BookReviews } from '@/knowledge/writing/bookReviews'
import type { Db } from './framework/records'
import { get, paged, post, refuse, remove, type Call } from './framework/routes'
import type { OrderNote } from './orderNote'
import { titleOf } from './records/titles'
import { faceOf } from './records/users'

type Kind = 'bookNotes' | 'bookReviews' | 'bookLists'
type Fields = Record<string, string>

/** What wasn't asked for lets everything through. */
const fits = (asked: string, value: unknown) => !asked || asked === String(value)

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
      posts.map((post) => rowOf(db, post)),
      fields,
    )
  }
  get(all, (call) => answer(call, ({ privacyStatus, status }) => privacyStatus === 2 && status !== 3))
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
