import { get, paged, refuse } from './framework/routes'
import { ratingOf } from './knowledge'
import { withStock } from './records/copies'
import { matchesTitle, titleOf } from './records/titles'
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
  return { ...withStock(db, title, fields), rating: ratingOf(db, title.id) }
})

/** Titles that can be had where the request asks: type 6 is for those who buy used copies. */
function inStock(db: Db, fields: Record<string, string>) {
  const all = fields.stock !== '1' && fields.stockType !== '1'
  return findTitles(db, fields).filter(({ stock, frozen, browseStock, saleStock }) =>
    fields.type === '6' ? saleStock > 0 : all || stock - frozen - browseStock > 0,
  )
}

for (const name of ['queryByPavilion', 'queryByClass'])
  get(`/client/bookCategoryQuery/${name}`, ({ db, fields }) =>
    paged(
      inStock(db, fields).sort((one, other) => other.aiRating - one.aiRating),
      fields,
    ),
  )

get('/client/bookCategoryQuery/bestSelling', ({ db, fields }) => {
  const loans = new Map<string, number>()
  for (const { categoryId, loanTimes } of db.copies)
    loans.set(categoryId, (loans.get(categoryId) ?? 0) + loanTimes)
  return paged(
    inStock(db, fields).sort((one, other) => loans.get(other.id)! - loans.get(one.id)!),
    fields,
  )
})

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
