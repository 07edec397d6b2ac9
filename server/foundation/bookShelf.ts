import { get } from '../framework/routes'

get('/client/bookShelf/detail', ({ db, fields }) =>
  db.shelves.find(({ shelfCode }) => shelfCode === fields.shelfCode),
)

get('/client/applet/bookShelf/queryWithOutPage', ({ db, fields }) =>
  db.shelves.filter(
    ({ warehouseCode, status }) =>
      warehouseCode === fields.warehouseCode && (!fields.status || status === fields.status),
  ),
)
