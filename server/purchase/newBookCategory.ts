import { get, paged } from '../framework/routes'
import { matchesTitle } from '../records/titles'

get('/client/newBookCategory/query', ({ db, fields }) => {
  const sold = db.titles.filter(({ newBookId }) => newBookId && (!fields.id || newBookId === fields.id))
  return paged(
    sold
      .filter((title) => !fields.classification1 || title.classification1 === fields.classification1)
      .filter((title) => matchesTitle(title, fields.searchName))
      .map((title) => ({ ...title, id: title.newBookId, stock: 20, frozen: 0 })),
    fields,
  )
})
