import type { LocalServer } from '../../../server/index'
import { titleOf } from '../../../server/records/titles'

/** The copies on the shelves of pavilion 001, with their titles and whether the pavilion owns them. */
export const shelved = (db: LocalServer['db']) =>
  db.copies
    .filter(({ warehouseId, status }) => warehouseId === '001' && status === 1)
    .map((copy) => ({
      copy,
      id: copy.id,
      no: copy.id.slice(-5),
      label: `https://pagora.example/scene=${copy.id}`,
      title: titleOf(db, copy.categoryId)!,
      own: db.givenCopies.has(copy.id),
    }))
