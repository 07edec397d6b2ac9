import type { LocalServer } from '../../server/index'
import type { QueryInput } from '../../src/runtime/routeTable'
import type { Opening } from '../pages'

const fullMenu = Array.from({ length: 23 }, (_, index) => ({
  operateCode: String(990101 + index),
  operateName: `功能${index + 1}`,
}))

/** What the me tab and the management home leave in storage for the keeper of all pavilions, at work in one. */
export function keeperStorage(db: LocalServer['db'], warehouseCode = '001') {
  const pavilion = db.pavilions.find((one) => one.warehouseCode === warehouseCode)!
  return {
    belongWarehouseCode: '-1',
    managerMenuOperationList: JSON.stringify(fullMenu),
    codeWarehouse: warehouseCode,
    warehouseName: pavilion.warehouse,
    warehouseType: pavilion.warehouseType,
    ownerId: pavilion.ownerId,
    ownerType: pavilion.ownerType,
    latticeName: pavilion.latticeName || 'Pagora',
  }
}

/**
 * A sweep line for a management page, opened with `warehouseCode` and the given query:
 * `(db) => asKeeper(db, { rowId })`. It also serves as the second argument of `app.open`.
 */
export function asKeeper(db: LocalServer['db'], query: QueryInput = {}, storage: Opening['storage'] = {}) {
  const warehouseCode = String(query.warehouseCode ?? '001')
  return {
    as: 'keeper',
    query: { warehouseCode, ...query },
    storage: { ...keeperStorage(db, warehouseCode), ...storage },
  }
}
