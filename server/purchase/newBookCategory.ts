/*
 * Lists the titles that are sold new, either searched by class and name or with a campaign
 * discount on every other one, beginning with the first.
 */
import { get, paged } from '../framework/routes'
import { matchesTitle } from '../records/titles'

const classes = ['classification1', 'classification2', 'classification3'] as const

get('/client/newBookCategory/query', ({ db, fields }) => {
  // A title without a `newBookId` isn't sold new. The rows sent carry that number as their `id`.
  const sold = db.titles.filter(({ newBookId }) => newBookId && (!fields.id || newBookId === fields.id))
  return paged(
    sold
      .filter((title) => classes.every((name) => !fields[name] || title[name] === fields[name]))
      .filter((title) => matchesTitle(title, fields.searchName))
      .map((title) => ({ ...title, id: title.newBookId, stock: 20, frozen: 0 })),
    fields,
  )
})

/** New books at a reduced price; a campaign lowers every other one further. */
get('/client/newBookCategory/preferential', ({ db, fields }) =>
  paged(
    db.titles
      .filter(({ newBookId }) => newBookId)
      .map((title, place) => ({ ...title, activityDiscount: place % 2 ? null : 0.75 })),
    fields,
  ),
)
