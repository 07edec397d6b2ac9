import type { BookWarehouse } from '@/foundation/records/bookWarehouse'
import { lastPosition, nearestPavilions } from '@/foundation/records/pavilions'
import { getData, isLost, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'

export interface ReturnLattice {
  latticeCode: string
  shelfCode: string
  smartLockId?: string | null
}

/** Stands in for a pavilion that is gone: the nearest public one, or without a position the region's centre. */
export async function fallbackPavilion(flag?: 'organizeNo') {
  if (lastPosition().latitude) return (await nearestPavilions({ limit: 1 })).data?.[0]
  return (await getData<BookWarehouse>('/client/bookWarehouse/queryCenterWarehouseByRegionId', {}, flag))
    ?.data
}

const ask = <T>(path: string, fields: object) => getData<T>(path, fields, true)

/** Like `readLattice`, after a look at the pavilion's lattices; without a code, the first of them. */
export async function findLattice(warehouseCode: string, code: string) {
  const all = await ask<Rows<ReturnLattice>>('/client/bookLattice/query', { warehouseCode })
  if (isLost(all)) return
  const latticeCode = success(all) && (code || rowsOf(all)?.[0]?.latticeCode)
  return latticeCode ? readLattice(latticeCode) : null
}

/** Null when there is no such lattice, undefined without a response. */
export async function readLattice(latticeCode: string): Promise<ReturnLattice | null | undefined> {
  const lattice = await ask<ReturnLattice>('/client/bookLattice/detail', { latticeCode })
  if (isLost(lattice)) return
  if (!lattice.data) return null
  // Only the success of this request matters; its data may be empty.
  const shelf = await ask('/client/bookShelf/detail', { shelfCode: lattice.data.shelfCode })
  if (isLost(shelf)) return
  return success(shelf) ? { ...lattice.data, latticeCode } : null
}
