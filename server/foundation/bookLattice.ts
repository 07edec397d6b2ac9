import { isOnShelf } from '@/foundation/records/bookItem'
import { get, paged } from '../framework/routes'

/** The lattices of a shelf or of a pavilion; `itemCountFlag` adds how many books lie in each. */
get('/client/bookLattice/query', ({ db, fields }) => {
  const lattices = db.lattices.filter(({ shelfCode, warehouseCode }) =>
    fields.shelfId ? shelfCode === fields.shelfId : warehouseCode === fields.warehouseCode,
  )
  if (fields.itemCountFlag !== 'true') return paged(lattices, fields)
  const booksIn = (code: string) => db.copies.filter((copy) => copy.latticeId === code && isOnShelf(copy))
  return paged(
    lattices.map((lattice) => ({ ...lattice, capacitySaved: booksIn(lattice.latticeCode).length })),
    fields,
  )
})

get('/client/bookLattice/detail', ({ db, fields }) =>
  db.lattices.find(({ latticeCode }) => latticeCode === fields.latticeCode),
)

get('/client/bookLattice/queryAll', ({ db, fields }) =>
  db.lattices.filter(({ latticeCode }) => latticeCode === fields.latticeCode),
)
