import { get, paged } from '../framework/routes'
import { shelved } from './bookItem'

get('/client/warehouseItem/query', ({ db, fields }) => {
  const kinds = fields.shareBookFreeTypeList.split(',').filter(Boolean)
  const equal = ['status', 'secondHandBookType'] as const
  const copies = shelved(db, fields.categoryId, fields.warehouseId).filter(
    (copy) =>
      (!kinds.length || kinds.includes(String(copy.shareBookFreeType))) &&
      String(copy.secondHandFineness) !== fields.secondHandFinenessNotEquals &&
      equal.every((name) => !fields[name] || String(copy[name]) === fields[name]),
  )
  const secondPrice = db.titles.find(({ id }) => id === fields.categoryId)?.secondPrice
  return paged(
    copies.map((copy) => ({ ...copy, secondPrice })),
    fields,
  )
})
