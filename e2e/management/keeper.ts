import type { LocalServer } from '../../server/index'
import { managerMenuOperationList } from '../../server/management/user'
import type { QueryInput } from '../../src/runtime/routeTable'
import type { Phone } from '../fixtures'
import type { Opening } from '../pages'

/** What the me tab and the management home leave in storage for the keeper of all pavilions, at work in one. */
function keeperStorage(db: LocalServer['db'], warehouseCode = '001') {
  const pavilion = db.pavilions.find((one) => one.warehouseCode === warehouseCode)!
  return {
    belongWarehouseCode: '-1',
    managerMenuOperationList: JSON.stringify(managerMenuOperationList),
    codeWarehouse: warehouseCode,
    warehouseName: pavilion.warehouse,
    warehouseType: pavilion.warehouseType,
    ownerId: pavilion.ownerId,
    ownerType: pavilion.ownerType,
    latticeName: pavilion.latticeName || 'Pagora',
  }
}

/** The notice on where a label goes no longer comes up by itself. */
export function knowsLabellingRule(db: LocalServer['db']) {
  db.remindFlags = db.users.map(({ userId }) => ({ userId, remindCode: '001001' }))
}

/** The label printer stands beside the app. */
export const pressOnPrinter = (app: Phone, button: string) =>
  app.page.locator('[aria-label="标签打印机"] button', { hasText: button }).dispatchEvent('click')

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
