// The share orders of a pavilion, as its keeper lists them.
import { get, paged, type Call } from '../framework/routes'
import { shareRow } from '../records/shares'
import { keeperOf } from './keepers'

/** Unlike `paged`, the whole list (`pageFlag` false) also comes as `list` and `total`. */
export function pagedWithTotal<Row>(rows: Row[], fields: Record<string, string>) {
  const page = paged(rows, fields)
  return Array.isArray(page) ? { list: page, total: page.length } : page
}

/** Newest first; without a state, all of them. */
function list({ db, user, fields }: Call) {
  const { warehouseCode } = keeperOf(db, user, fields.warehouseCode)
  const asked = fields.statusArr || fields.status
  const states = asked.split(',').map(Number)
  const rows = db.bookShares
    .filter(({ warehouseId, status }) => warehouseId === warehouseCode && (!asked || states.includes(status)))
    .sort((one, other) => other.createTime.localeCompare(one.createTime))
    .map((share) => ({
      ...shareRow(db, share),
      ownerName: db.users.find(({ userId }) => userId === share.ownerId)?.userName ?? '',
    }))
  return pagedWithTotal(rows, fields)
}

get('/client/applet/bookShare/queryCheck', list)

get('/client/applet/bookShare/managerQuery', list)
