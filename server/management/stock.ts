// A pavilion's shelves, lattices and books, as its keeper lists and counts them.
import type { Db } from '../framework/records'
import { get, paged, refuse } from '../framework/routes'
import { keeperOf } from './keepers'

const booksIn = (db: Db, lattices: { latticeCode: string }[]) =>
  db.copies.filter(
    ({ latticeId, status }) => status === 1 && lattices.some((one) => one.latticeCode === latticeId),
  ).length

const latticesOn = (db: Db, code: string) => db.lattices.filter(({ shelfCode }) => shelfCode === code)

/** `smartLockType` 1 keeps the shelves with locks. */
get('/client/applet/bookShelf/query', ({ db, user, fields }) => {
  keeperOf(db, user, fields.warehouseCode)
  const shelves = db.shelves.filter(
    ({ warehouseCode, shelfCode, status }) =>
      warehouseCode === fields.warehouseCode &&
      (!fields.status || status === fields.status) &&
      (fields.smartLockType !== '1' || latticesOn(db, shelfCode).some(({ smartLockId }) => smartLockId)),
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
