import { isInService, isMembersOnly, type BookWarehouse } from '@/foundation/records/bookWarehouse'
import { fits } from '../framework/filters'
import { records, type Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import { inCityRegion } from '../map/cityRegion'
import { mayBorrow } from '../organisations/warehouseAccess'
import { visibleShop } from '../partners/shops'
import { isOpenToAll, pavilionOf } from '../records/pavilions'
import { kilometres, placeOf } from '../records/places'
import { inRegion } from '../records/regions'

declare module '../framework/records' {
  interface Db {
    /** Codes of pavilions that take each other's books back. */
    returnGroups: string[][]
  }
}

/** The pavilions in service that fit the filters which all pavilion queries share, nearest first. */
export function findPavilions(db: Db, fields: Record<string, string>) {
  const { regionId, warehouseTypeArr, excludeWarehouseCode, searchName, warehouse, limit } = fields
  const equal = ['warehouseType', 'warehouseClassType', 'shareVerifyType', 'ownerId', 'ownerType'] as const
  const withoutMembersOnly = fields.findBookType === '1'
  const found = db.pavilions.filter(
    (pavilion) =>
      isInService(pavilion) &&
      inRegion(pavilion.openCityId, regionId) &&
      inCityRegion(db, pavilion.warehouseCode, fields.cityRegionId) &&
      (!warehouseTypeArr || warehouseTypeArr.split(',').includes(String(pavilion.warehouseType))) &&
      !excludeWarehouseCode.split(',').includes(pavilion.warehouseCode) &&
      !(withoutMembersOnly && isMembersOnly(pavilion)) &&
      pavilion.warehouse.includes(searchName || warehouse) &&
      equal.every((name) => !fields[name] || String(pavilion[name]) === fields[name]),
  )
  return byDistance(found, fields).slice(0, Number(limit) || undefined)
}

/** Nearest first, with the distance, when the request carries a position. */
export function byDistance(pavilions: BookWarehouse[], fields: Record<string, string>) {
  const place = placeOf(fields)
  if (!place) return pavilions
  return pavilions
    .map((pavilion) => ({ ...pavilion, distance: Math.round(kilometres(pavilion, place) * 100) / 100 }))
    .sort((one, other) => one.distance - other.distance)
}

get('/client/bookWarehouse/query', ({ db, fields }) => {
  const found = findPavilions(db, fields)
  const highestSubsidyFirst = fields.sortType === '1'
  if (highestSubsidyFirst)
    found.sort((one, other) => Number(other.shareBookSubsidyAmount) - Number(one.shareBookSubsidyAmount))
  return paged(found, fields)
})

get('/client/bookWarehouse/queryDistanceWithOutPage', ({ db, fields }) =>
  findPavilions(db, fields).slice(0, Number(fields.pageSize) || 8),
)

for (const name of ['queryAllDistanceWithOutPage', 'queryWithOutPage', 'queryAllBookWarehouse'])
  get(`/client/bookWarehouse/${name}`, ({ db, fields }) => findPavilions(db, fields))

get(
  '/client/bookWarehouse/detail',
  ({ db, fields, visitor }) =>
    pavilionOf(db, fields.warehouseCode) ?? visibleShop(db, fields.warehouseCode, visitor?.userId),
)

records('returnGroups', () => [
  ['001', '002', '003', '004', '007'],
  ['006', '010'],
])

/** The pavilions in service to which the books of one can be brought, itself first. */
export function returnGroupOf(db: Db, warehouseCode: string) {
  const others = db.returnGroups.find((codes) => codes.includes(warehouseCode)) ?? []
  return [...new Set([warehouseCode, ...others])].map((code) => pavilionOf(db, code)).filter(isInService)
}

get('/client/bookWarehouse/queryWarehouseReturnGroupByWarehouseCode', ({ db, fields }) =>
  paged(returnGroupOf(db, fields.warehouseCode), fields),
)

/** The first public one. */
get('/client/bookWarehouse/queryCenterWarehouseByRegionId', ({ db, fields }) =>
  findPavilions(db, fields).find(isOpenToAll),
)

get('/client/bookWarehouse/queryJoinInsideWarehouse', ({ db, user, fields }) =>
  byDistance(
    db.pavilions.filter(
      (pavilion) =>
        isMembersOnly(pavilion) &&
        isInService(pavilion) &&
        fits(fields.shareVerifyType, pavilion.shareVerifyType) &&
        mayBorrow(db, user.userId, pavilion.warehouseCode),
    ),
    fields,
  ),
)
