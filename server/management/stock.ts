// A pavilion's shelves, lattices and books, as its keeper lists and counts them.
import { isOnShelf } from '@/foundation/records/bookItem'
import type { Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { keeperOf } from './keepers'

const booksIn = (db: Db, lattices: { latticeCode: string }[]) =>
  db.copies.filter(
    (copy) => isOnShelf(copy) && lattices.some(({ latticeCode }) => latticeCode === copy.latticeId),
  ).length

const latticesOn = (db: Db, code: string) => db.lattices.filter(({ shelfCode }) => shelfCode === code)

get('/client/applet/bookShelf/query', ({ db, user, fields }) => {
  keeperOf(db, user, fields.warehouseCode)
  const onlyLocked = fields.smartLockType === '1'
  const shelves = db.shelves.filter(
    ({ warehouseCode, shelfCode, status }) =>
      warehouseCode === fields.warehouseCode &&
      (!fields.status || status === fields.status) &&
      (!onlyLocked || latticesOn(db, shelfCode).some(({ smartLockId }) => smartLockId)),
  )
  if (fields.itemCountFlag !== 'true') return paged(shelves, fields)
  return paged(
    shelves.map((shelf) => ({ ...shelf, capacitySaved: booksIn(db, latticesOn(db, shelf.shelfCode)) })),
    fields,
  )
})

/** `shelfId` may name several shelves; `itemCountFlag` adds how many books lie in each lattice. */
get('/client/applet/bookLattice/query', ({ db, user, fields }) => {
  const lattices = fields.shelfId.split(',').flatMap((code) => {
    const shelf = db.shelves.find(({ shelfCode }) => shelfCode === code) ?? refuse('书架不存在')
    keeperOf(db, user, shelf.warehouseCode)
    return latticesOn(db, code)
  })
  if (fields.itemCountFlag !== 'true') return paged(lattices, fields)
  return paged(
    lattices.map((lattice) => ({ ...lattice, capacitySaved: booksIn(db, [lattice]) })),
    fields,
  )
})

get('/client/applet/bookItem/queryCount', ({ db, user, fields }) => {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  return db.copies.filter(
    ({ warehouseId, status }) =>
      warehouseId === warehouseCode && (!fields.status || String(status) === fields.status),
  ).length
})
