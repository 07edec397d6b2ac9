import { get, paged, refuse } from './framework/routes'
import { withStock } from './records/copies'
import { titleOf } from './records/titles'
import type { Db } from './framework/records'

get('/client/bookClassification/query', ({ db, fields: { parentId } }) =>
  db.classifications.filter((row) => !parentId || row.parentId === parentId),
)

/** The titles of the asked classes with their stock in the asked pavilion or region. */
export function findTitles(db: Db, fields: Record<string, string>) {
  const classes = ['classification1', 'classification2', 'classification3'] as const
  return db.titles
    .filter(
      (title) =>
        title.id !== fields.removeId &&
        classes.every((name) => !fields[name] || title[name] === fields[name]),
    )
    .map((title) => withStock(db, title, fields))
}

get('/client/bookCategoryQuery/bookCategoryDetail', ({ db, fields }) => {
  const title = titleOf(db, fields.categoryId) ?? refuse('图书不存在')
  return withStock(db, title, { warehouseCode: fields.warehouseCode })
})

for (const name of ['queryByPavilion', 'queryByClass'])
  get(`/client/bookCategoryQuery/${name}`, ({ db, fields }) => {
    const inStock = fields.stock === '1' || fields.stockType === '1'
    return paged(
      findTitles(db, fields)
        .filter(({ stock, frozen, browseStock }) => !inStock || stock - frozen - browseStock > 0)
        .sort((one, other) => other.aiRating - one.aiRating),
      fields,
    )
  })

get('/client/newBookCategory/query', ({ db, fields }) => {
  const sold = db.titles.filter(({ newBookId }) => newBookId && (!fields.id || newBookId === fields.id))
  return paged(
    sold
      .filter((title) => !fields.classification1 || title.classification1 === fields.classification1)
      .map((title) => ({ ...title, id: title.newBookId, stock: 20, frozen: 0 })),
    fields,
  )
})
