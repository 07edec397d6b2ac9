import { get } from '../framework/routes'

get('/client/bookShelf/detail', ({ db, fields }) =>
  db.shelves.find(({ shelfCode }) => shelfCode === fields.shelfCode),
)
