import { expect, test } from 'vitest'
import { handlerOf, type Call } from '../framework/routes'
import { createLocalServer } from '../index'

const server = createLocalServer({ log: false })
const { db } = server
const [author, stranger] = db.users

function write(path: string, body: Record<string, unknown>, user = author) {
  const texts = Object.fromEntries(Object.entries(body).map(([name, value]) => [name, String(value)]))
  const fields = new Proxy(texts, { get: (all, name: string) => all[name] ?? '' })
  return handlerOf('POST', `/client/${path}`)!({ db, server, user, fields, body } as Call) as { id: string }
}

test('a partial update keeps the rest of a note, and only its author may send it', () => {
  const attachment = { fileId: 'IM1', paymentType: 2, downloadAmount: '3' }
  const { id } = write('bookNote/add', {
    comment: '初稿',
    imageId: 'scene-1',
    privacyStatus: 1,
    ...attachment,
  })
  expect(write('bookNote/update', { id, comment: '改稿' })).toMatchObject({
    ...{ noteType: 1, comment: '改稿', imageId: 'scene-1', privacyStatus: 1 },
    ...{ paymentType: 2, downloadAmount: 3 },
  })
  expect(() => write('bookNote/update', { id, comment: '冒名' }, stranger)).toThrow('内容不存在')
  expect(() => write('bookNote/update', { id, downloadAmount: -5 })).toThrow('单价不正确')
  const borrowed = { comment: '免费送', imageId: 'scene-1', fileId: 'IM1' }
  expect(() => write('bookNote/add', borrowed, stranger)).toThrow('附件不存在')
})

test('a reading list keeps its read marks and its privacy through an update', () => {
  const bookListItems = [{ categoryId: db.titles[0]!.id }, { userPutCategoryName: '手抄本' }]
  const { id } = write('bookList/add', { title: '想读', listType: '2', privacyStatus: '1', bookListItems })
  const entries = () => db.bookListItems.filter(({ bookListId }) => bookListId === id)
  const [listed, typed] = entries()
  typed!.readStatus = 2
  const list = write('bookList/update', {
    ...{ id, title: '在读', deleteItemId: listed!.bookSecondItemId },
    bookListItems: [
      { id: '', categoryId: db.titles[1]!.id },
      { id: typed!.bookSecondItemId, userPutCategoryName: '手抄本' },
    ],
  })
  expect(list).toMatchObject({ title: '在读', privacyStatus: 1 })
  expect(entries()).toMatchObject([
    { categoryId: db.titles[1]!.id, readStatus: 1 },
    { userPutCategoryName: '手抄本', readStatus: 2 },
  ])
})
