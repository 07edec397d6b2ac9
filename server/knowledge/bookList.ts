import type { BookList } from '@/knowledge/shared/bookList'
import { get } from '../framework/routes'
import { titleOf } from '../records/titles'
import { faceOf } from '../records/users'
import { answerDelete, answerLists, fits } from './posts'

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

answerDelete('/client/bookList/delete', 'bookLists')

get('/client/bookList/queryCurrentUserBookListTotalReadCount', ({ db, user }) => {
  const own = new Set(db.bookLists.filter(({ userId }) => userId === user.userId).map(({ id }) => id))
  const books = db.bookListItems.filter(({ bookListId }) => own.has(bookListId))
  return {
    readFinishNum: books.filter(({ readStatus }) => readStatus === 2).length,
    readTotal: books.length,
  }
})
