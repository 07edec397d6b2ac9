import type { PublicProfile } from '@/foundation/records/publicProfile'
import { noteTypes } from '@/knowledge/shared/noteTypes'
import { listTypes } from '@/shell/cards/knowledgeCards'
import type { Db } from '../framework/records'
import { get } from '../framework/routes'
import { isPublic } from '../knowledge/posts'
import { borrowedBy } from '../loans/myOrderItems'
import { donatedBy } from '../sharing/unQualified'
import { deletedName } from './userHome'
import { messengerOf } from './userMessengerGrade'

/** What a reader's own and public profile both tell. */
export const readerFigures = (db: Db, userId: string) => ({
  ...messengerOf(db, userId),
  shareNo: db.copies.filter(({ shareUserId }) => shareUserId === userId).length,
  loanNo: borrowedBy(db, userId).length,
  donationNo: donatedBy(db, userId).length,
  follow: db.follows.filter((follow) => follow.userId === userId).length,
  fans: db.follows.filter(({ beFollowUserId }) => beFollowUserId === userId).length,
})

/** Succeeds without data for an account that is gone. */
get('/client/userHome/queryOther', ({ db, user, fields }): PublicProfile | undefined => {
  const reader = db.users.find(({ userId }) => userId === fields.userId)
  if (!reader || reader.userName === deletedName) return
  const { userId, userName, userImage, introduction, backgroundImage } = reader
  const count = (posts: Db['bookNotes' | 'bookReviews' | 'bookLists'][number][]) =>
    posts.filter((post) => post.userId === userId && (reader === user || isPublic(post))).length
  return {
    userId,
    userName,
    userImage,
    introduction,
    backgroundImage,
    ...readerFigures(db, userId),
    bookNoteCount: count(db.bookNotes.filter(({ noteType }) => noteType === noteTypes.reading)),
    bookCreateCount: count(db.bookNotes.filter(({ noteType }) => noteType === noteTypes.creation)),
    bookReviewCount: count(db.bookReviews),
    bookListCount: count(db.bookLists.filter(({ listType }) => listType === listTypes.recommending)),
  }
})
