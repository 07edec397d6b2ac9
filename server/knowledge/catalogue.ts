// The catalogue as writers use it to find, or mend, the title that they write about.
import { get, post, refuse } from '../framework/routes'
import { titleOf } from '../records/titles'

const digitsOf = (isbn: string) => isbn.replaceAll('-', '')

get('/client/bookCategoryQuery/queryBookCategory', ({ db, fields: { isbn } }) =>
  db.titles.filter(({ isbnCode }) => isbn && digitsOf(isbnCode) === digitsOf(isbn)),
)

/** A reader mends the description; pictures and rent stay the keepers' business. */
post('/client/bookCategoryQuery/update', ({ db, user: _writer, fields }) => {
  const title = titleOf(db, fields.id) ?? refuse('图书不存在')
  const { categoryName, author, publisher } = fields
  const fixedPrice = Number(fields.fixedPrice)
  if (!categoryName || !(fixedPrice > 0)) refuse('图书信息不完整')
  Object.assign(title, { categoryName, author, publisher, fixedPrice })
})
