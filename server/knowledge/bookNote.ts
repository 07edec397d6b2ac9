import type { BookNote } from '@/knowledge/shared/bookNote'
import { noteTypes } from '@/knowledge/shared/noteTypes'
import { isFileFree } from '@/shell/cards/knowledgeCards'
import { fits } from '../framework/filters'
import { get, type Call } from '../framework/routes'
import { titleOf } from '../records/titles'
import { faceOf } from '../records/users'
import type { OrderNote } from './orderNote'
import { answerDelete, answerDetail, answerLists, mayRead } from './posts'

answerLists(
  'bookNotes',
  ['/client/bookNote/query', '/client/bookNote/queryCurrentUserNote'],
  (note, { noteType, categoryId, categoryIdType, title }) =>
    // The page of a title shows what readers have noted, not their excerpts.
    fits(noteType || (categoryId && String(noteTypes.reading)), note.noteType) &&
    // Type 1 asks for what is about no title.
    (categoryIdType === '1' ? !note.categoryId : fits(categoryId, note.categoryId)) &&
    (note.title + note.comment).includes(title),
  (db, note): BookNote => ({ createTime: note.updateTime, ...note, ...faceOf(db, note.userId) }),
)

get('/client/bookNote/queryCurrentUserNoteCategory', ({ db, user }) => {
  const own = db.bookNotes.filter(
    ({ userId, noteType }) => userId === user.userId && noteType === noteTypes.reading,
  )
  return [...new Map(own.map((note) => [note.categoryId, note.categoryName]))].map(
    ([categoryId, categoryName]) => ({
      categoryId,
      categoryName,
      categoryCount: own.filter((note) => note.categoryId === categoryId).length,
      smallImgId: titleOf(db, categoryId)?.smallImgId,
    }),
  )
})

answerDetail('/client/bookNote/detail', 'bookNotes')
answerDelete('/client/bookNote/delete', 'bookNotes')

/** Every row carries the id of its attachment, so the file itself asks who wants it: it may have a price. */
export function mayFetch({ db, visitor }: Call, id: string) {
  const note = db.bookNotes.find(({ fileId }) => fileId === id)
  if (!note) return true
  const reader = visitor?.userId
  if (isFileFree(note)) return mayRead(db, reader, note)
  const isPaid = ({ paid, noteId, userId }: OrderNote) => paid && noteId === note.id && userId === reader
  return note.userId === reader || db.orderNotes.some(isPaid)
}
