import type { BookNote } from '@/knowledge/shared/bookNote'
import type { Call } from '../framework/routes'
import { faceOf } from '../records/users'
import type { OrderNote } from './orderNote'
import { answerDelete, answerLists, fits } from './posts'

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

answerDelete('/client/bookNote/delete', 'bookNotes')

/** Every row carries the id of its attachment, so the file itself asks who wants it: it may have a price. */
export function mayFetch({ db, visitor }: Call, id: string) {
  const note = db.bookNotes.find(({ fileId }) => fileId === id)
  if (!note || note.paymentType === 1) return true
  const reader = visitor?.userId
  const isPaid = ({ paid, noteId, userId }: OrderNote) => paid && noteId === note.id && userId === reader
  return note.userId === reader || db.orderNotes.some(isPaid)
}
