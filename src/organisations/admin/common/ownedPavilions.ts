import { belongsToOrganisation, type Pavilion } from '@/foundation/records/bookWarehouse'
import type { Rows } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { request } from '../organizeAdminClient'

/** The pavilions that an organisation owns. */
export async function ownedPavilions(ownerId: string) {
  const fields = { ownerId, ownerType: '1', warehouseTypeArr: '1,2,3,4', regionId: 'wu' }
  const found = await request<Rows<Pavilion> | Pavilion[]>('/applet/bookWarehouse/queryWithOutPage', fields)
  return rowsIn(found)
    .filter((row) => row.warehouseCode && String(row.ownerId) === ownerId && belongsToOrganisation(row))
    .map((row) => ({ ...row, warehouseCode: String(row.warehouseCode) }))
}
