import { newId } from '../framework/ids'
import { post, refuse } from '../framework/routes'

post('/client/bookListItem/add', ({ db, user, fields: { bookListId, categoryId } }) => {
  const list = db.bookLists.find(({ id }) => id === bookListId)
  if (list?.userId !== user.userId) refuse('书单不存在')
  const isIn = db.bookListItems.some(
    (item) => item.bookListId === bookListId && item.categoryId === categoryId,
  )
  if (isIn) refuse('该图书已在书单中')
  const entry = { bookSecondItemId: newId('LI'), bookListId, categoryId }
  db.bookListItems.push({ ...entry, readStatus: 1, readFinishTime: '' })
})
