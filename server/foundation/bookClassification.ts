import { get } from '../framework/routes'

get('/client/bookClassification/query', ({ db, fields: { parentId } }) =>
  db.classifications.filter((row) => !parentId || row.parentId === parentId),
)
