import { get, paged } from '../framework/routes'
import { copyOf } from '../records/copies'
import { titleOf } from '../records/titles'
import { keeperOf } from './keepers'

/** The copies that are or were read inside a pavilion; `searchName` is part of a title or author, or an ISBN. */
get('/client/applet/orderStoreLoan/query', ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const term = fields.searchName.trim()
  const rows = db.orderStoreLoans.flatMap(({ bookItemId, userId, status, startTime, finishTime }) => {
    const { warehouseId, categoryId, latticeId: bookLatticeId } = copyOf(db, bookItemId)!
    const { categoryName, author, isbnCode } = titleOf(db, categoryId)!
    const matches =
      categoryName.includes(term) || author.includes(term) || isbnCode === term.replaceAll('-', '')
    if (warehouseId !== warehouseCode || !matches || (fields.status && fields.status !== String(status)))
      return []
    const { userName, shareBookNo, mobile } = db.users.find((reader) => reader.userId === userId)!
    return {
      categoryName,
      status,
      bookItemId,
      bookLatticeId,
      userName,
      shareBookNo,
      mobile,
      startTime,
      finishTime,
    }
  })
  return paged(
    rows.sort((one, other) => other.startTime.localeCompare(one.startTime)),
    fields,
  )
})
