import type { Pavilion } from '@/foundation/records/bookWarehouse'
import { getData } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { getStorage } from '@/phone/storage'

const allowedCodes = () => String(getStorage('belongWarehouseCode') ?? '').split(',')

/** The account may manage every pavilion. */
export const managesAll = () => String(getStorage('belongWarehouseCode')) === '-1'

/** Shelves and lattices are then shown with their pavilion's code in front. */
export const managesSeveral = () => managesAll() || allowedCodes().length > 1

export function onlyManaged<T extends Pavilion>(pavilions: T[]) {
  const all = managesAll()
  const codes = allowedCodes()
  return pavilions.filter(
    ({ warehouseCode }) => warehouseCode && (all || codes.includes(String(warehouseCode))),
  )
}

const paths = {
  keeper: '/client/applet/bookWarehouse/queryWithOutPage',
  reader: '/client/bookWarehouse/queryWithOutPage',
}

/** The pavilions that the account may manage, in the server's order; undefined after a failure. */
export async function queryManagedPavilions<T extends Pavilion = Pavilion>(
  path: keyof typeof paths = 'keeper',
) {
  const pavilions = rowsOf(await getData<T[]>(paths[path], { warehouseTypeArr: '1,2,3,4' }))
  return pavilions && onlyManaged(pavilions)
}
