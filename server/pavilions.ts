/*
 * Answers the searches for pavilions and logs visits to them. The list routes share
 * `findPavilions`, which filters, sorts by distance if the request has a position, and then cuts
 * to `limit`; the routes differ only in paging or a further cut. Visits are merely appended, with
 * user and time.
 */
import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import type { Db } from './framework/records'
import { records } from './framework/records'
import { get, paged, post } from './framework/routes'
import { timeText } from './framework/time'
import { pavilionOf } from './records/pavilions'
import { kilometres, placeOf } from './records/places'
import { inRegion } from './records/regions'

declare module './framework/records' {
  interface Db {
    pavilionVisits: { userId: string; warehouseCode: string; time: string }[]
  }
}

records('pavilionVisits', () => [])

/** The pavilions in service that fit the filters which all pavilion queries share, nearest first. */
export function findPavilions(db: Db, fields: Record<string, string>) {
  const { regionId, warehouseTypeArr, excludeWarehouseCode, searchName, warehouse, limit } = fields
  // These filters compare as text, because request fields are strings while a record may hold
  // numbers; an empty filter lets everything through.
  const equal = ['warehouseType', 'warehouseClassType', 'shareVerifyType', 'ownerId', 'ownerType'] as const
  // `excludeWarehouseCode` is split without a check, so `fields` must give a string even for a
  // parameter that was left out. `searchName` wins over `warehouse` when both are sent.
  const found = db.pavilions.filter(
    (pavilion) =>
      pavilion.status === 1 &&
      inRegion(pavilion.openCityId, regionId) &&
      (!warehouseTypeArr || warehouseTypeArr.split(',').includes(String(pavilion.warehouseType))) &&
      !excludeWarehouseCode.split(',').includes(pavilion.warehouseCode) &&
      pavilion.warehouse.includes(searchName || warehouse) &&
      equal.every((name) => !fields[name] || String(pavilion[name]) === fields[name]),
  )
  // The cut comes after the sorting, so the nearest are kept. A `limit` that is absent, 0 or not a
  // number becomes `undefined`, which keeps all.
  return byDistance(found, fields).slice(0, Number(limit) || undefined)
}

/** Nearest first, with the distance, when the request carries a position. */
export function byDistance(pavilions: BookWarehouse[], fields: Record<string, string>) {
  const place = placeOf(fields)
  if (!place) return pavilions
  // Each pavilion is copied so that the distance of one request doesn't stick to the stored
  // record. Distances are rounded to two decimals, 1.2345 to 1.23, before they are compared.
  return pavilions
    .map((pavilion) => ({ ...pavilion, distance: Math.round(kilometres(pavilion, place) * 100) / 100 }))
    .sort((one, other) => one.distance - other.distance)
}

get('/client/bookWarehouse/query', ({ db, fields }) => paged(findPavilions(db, fields), fields))

// Both cuts apply: `limit` 5 without a page size gives at most 5, `limit` 20 gives 8.
get('/client/bookWarehouse/queryDistanceWithOutPage', ({ db, fields }) =>
  findPavilions(db, fields).slice(0, Number(fields.pageSize) || 8),
)

for (const name of ['queryAllDistanceWithOutPage', 'queryWithOutPage', 'queryAllBookWarehouse'])
  get(`/client/bookWarehouse/${name}`, ({ db, fields }) => findPavilions(db, fields))

get('/client/bookWarehouse/detail', ({ db, fields }) => pavilionOf(db, fields.warehouseCode))

post('/client/bookWarehouseLog/add', ({ db, user, fields: { warehouseCode } }) => {
  db.pavilionVisits.push({ userId: user.userId, warehouseCode, time: timeText() })
})
