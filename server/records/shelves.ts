import { hasCabinets } from '@/foundation/records/bookWarehouse'
import { isCabinet, latticeRoom, shelfKinds, shelfStatus } from '@/management/common/shelfCodes'
import { records } from '../framework/records'

declare module '../framework/records' {
  interface Db {
    shelves: BookShelf[]
    lattices: BookLattice[]
  }
}

export interface BookShelf {
  shelfCode: string
  warehouseCode: string
  shelfLayers: number
  /** Columns. */
  shelfLattices: number
  /** See `shelfKinds`. */
  createShelfType: '1' | '2'
  /** See `shelfStatus`. */
  status: '0' | '1' | '2'
  bookSpecs: '1'
}

export interface BookLattice {
  id: string
  latticeCode: string
  shelfCode: string
  warehouseCode: string
  /** See `latticeRoom`. */
  capacityMaxType: '1' | '2'
  smartLockId: string
}

records('shelves', (db) =>
  db.pavilions.flatMap((pavilion) =>
    [1, 2, 3, 4].map((shelf): BookShelf => {
      const { warehouseCode } = pavilion
      const cabinet = hasCabinets(pavilion) && shelf > 2
      return {
        shelfCode: `${warehouseCode}-${shelf}`,
        warehouseCode,
        shelfLayers: cabinet ? 4 : 5,
        shelfLattices: cabinet ? 2 : 3,
        createShelfType: cabinet ? shelfKinds.cabinet : shelfKinds.ordinary,
        status: shelfStatus.enabled,
        bookSpecs: '1',
      }
    }),
  ),
)

records('lattices', (db) => db.shelves.flatMap(latticesOf))

/** Layer by layer from the bottom. One lock holds the door over a column of a cabinet. */
export function latticesOf(shelf: BookShelf): BookLattice[] {
  const { shelfCode, warehouseCode, shelfLayers, shelfLattices } = shelf
  return Array.from({ length: shelfLayers * shelfLattices }, (_, index) => {
    const layer = Math.floor(index / shelfLattices) + 1
    const column = (index % shelfLattices) + 1
    const cabinet = isCabinet(shelf)
    const latticeCode = `${shelfCode}-${cabinet ? `${layer}F${'LR'[column - 1]}` : `${layer}-${column}`}`
    const smartLockId = cabinet ? `lock-${shelfCode}-${column}` : ''
    return {
      id: `L${latticeCode}`,
      latticeCode,
      shelfCode,
      warehouseCode,
      capacityMaxType: latticeRoom.free,
      smartLockId,
    }
  })
}
