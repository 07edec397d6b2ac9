import { get, paged } from '../framework/routes'

get('/client/bookLattice/query', ({ db, fields }) =>
  paged(
    db.lattices.filter(({ warehouseCode }) => warehouseCode === fields.warehouseCode),
    fields,
  ),
)

get('/client/bookLattice/detail', ({ db, fields }) =>
  db.lattices.find(({ latticeCode }) => latticeCode === fields.latticeCode),
)
