import { noteTypes } from '@/knowledge/shared/noteTypes'
import { privacyStatus } from '@/shell/cards/knowledgeCards'
import { likeTask } from '../campaigns/activityPlan'
import { fits } from '../framework/filters'
import { records, type Db } from '../framework/records'
import { get, paged, post, refuse, remove } from '../framework/routes'
import { titleOf } from '../records/titles'
import { likeOf, readablePost, type Kind } from './posts'

declare module '../framework/records' {
  interface Db {
    /** Of posts and of titles, the newest last. */
    likes: { userId: string; likedId: string }[]
  }
}

records('likes', (db) => {
  const userId = 'U1001'
  const byOthers = <Post extends Db[Kind][number]>(posts: Post[]) =>
    posts.filter((post) => post.userId !== userId && post.privacyStatus === privacyStatus.public)
  const liked = [
    ...db.titles.filter((_, index) => index % 4 === 1).slice(0, 14),
    ...byOthers(db.bookNotes.filter(({ noteType }) => noteType === noteTypes.reading)).slice(4, 7),
    ...byOthers(db.bookNotes.filter(({ noteType }) => noteType === noteTypes.creation)).slice(0, 1),
    ...byOthers(db.bookReviews).slice(4, 6),
    ...byOthers(db.bookLists).slice(0, 1),
  ]
  return liked.map(({ id }) => ({ userId, likedId: id }))
})

/** Whether that changed anything: a second like, or a second unlike, doesn't. */
function setLike(db: Db, userId: string, likedId: string, like: boolean) {
  const known = likeOf(db, userId, likedId)
  if (like === !!known) return false
  if (known) remove(db.likes, known)
  else db.likes.push({ userId, likedId })
  return true
}

for (const [verb, like] of [
  ['like', true],
  ['unlike', false],
] as const) {
  for (const [name, path, field] of [
    ['bookNotes', `/client/bookNoteLike/${verb}ThisNote`, 'noteId'],
    ['bookReviews', `/client/bookReviewsLike/${verb}ThisReviews`, 'reviewsId'],
    ['clockIns', `/client/userPunchClockLike/${verb}ThisClock`, 'id'],
  ] as const)
    post(path, (call) => {
      const { userId } = call.user
      const liked = readablePost(call, name, call.fields[field])
      if (!setLike(call.db, userId, liked.id, like)) return
      liked.likesNum += like ? 1 : -1
      // A post may have been published for a new book of the free centre.
      const task = call.db.prizeTasks.find(({ taskId }) => taskId === liked.id)
      if (task && liked.likesNum > task.recruitNum) likeTask(call.db, task.id)
    })

  post(`/client/bookCategoryLike/${verb}ThisCategory`, ({ db, user, fields }) => {
    setLike(db, user.userId, (titleOf(db, fields.id) ?? refuse('图书不存在')).id, like)
  })
}

get('/client/bookCategoryLike/query', ({ db, user, fields }) => {
  const rows = db.likes.toReversed().flatMap(({ userId, likedId }) => {
    const title = userId === user.userId ? titleOf(db, likedId) : undefined
    if (!title || !fits(fields.classification1, title.classification1)) return []
    const { id, categoryName, smallImgId, frontImgId } = title
    return { id, categoryId: id, categoryName, smallImgId, frontImgId, like: true }
  })
  return paged(rows, fields)
})
