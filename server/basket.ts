import { newId } from './framework/ids'
import { records } from './framework/records'
import { get, post, refuse } from './framework/routes'
import { titleOf } from './records/titles'

declare module './framework/records' {
  interface Db {
    basketRows: BasketRow[]
  }
}

export interface BasketRow {
  id: string
  userId: string
  /** 1 to borrow, 2 a new book, 3 a used copy, 4 a product of the points mall */
  type: string
  categoryId: string
  bookItemId: string
  secondHandFineness: string
  warehouseCode: string
  amount: number
}

records('basketRows', () => [])

get(
  '/client/bookBasket/queryBasketCount',
  ({ db, user }) => db.basketRows.filter(({ userId }) => userId === user.userId).length,
)

/** Several titles at once; new books come by their ids as such. */
post('/client/bookBasket/batchAdd', ({ db, user: { userId }, fields: { categoryIds, times, type } }) => {
  const asked = categoryIds.split(',')
  const isKnown = (id: string) => db.titles.some((title) => id && (title.id === id || title.newBookId === id))
  if (!['1', '2', '3'].includes(type) || !asked.every(isKnown)) refuse('图书不存在')
  for (const categoryId of asked) {
    const same = db.basketRows.find(
      (row) => row.userId === userId && row.type === type && row.categoryId === categoryId && !row.bookItemId,
    )
    const amount = Number(times) || 1
    const nowhere = { bookItemId: '', secondHandFineness: '', warehouseCode: '' }
    if (same) same.amount += amount
    else db.basketRows.push({ id: newId('BB'), userId, type, categoryId, ...nowhere, amount })
  }
})

post('/client/bookBasket/add', ({ db, user: { userId }, fields }) => {
  const { type, categoryId, bookItemId, secondHandFineness, warehouseCode } = fields
  if (type !== '4' && !titleOf(db, categoryId)) refuse('图书不存在')
  const wanted = { userId, type, categoryId, bookItemId, secondHandFineness, warehouseCode }
  const amount = Number(fields.amount) || 1
  const same = db.basketRows.find((row) =>
    Object.entries(wanted).every(([name, value]) => row[name as keyof BasketRow] === value),
  )
  if (same && bookItemId) refuse('该图书已在书篮中')
  if (same) same.amount += amount
  else db.basketRows.push({ id: newId('BB'), ...wanted, amount })
})
