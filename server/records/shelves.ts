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
  /** 1 an ordinary shelf, 2 a smart cabinet */
  createShelfType: '1' | '2'
  /** 1 in use */
  status: '0' | '1' | '2'
  bookSpecs: '1'
}

export interface BookLattice {
  id: string
  latticeCode: string
  shelfCode: string
  warehouseCode: string
  /** 1 has room, 2 is full */
  capacityMaxType: '1' | '2'
  smartLockId: string
}

records('shelves', (db) =>
  db.pavilions.flatMap(({ warehouseCode, smartCabinetType }) =>
    [1, 2, 3, 4].map((shelf): BookShelf => {
      const cabinet = smartCabinetType === 1 && shelf > 2
      return {
        shelfCode: `${warehouseCode}-${shelf}`,
        warehouseCode,
        shelfLayers: cabinet ? 4 : 5,
        shelfLattices: cabinet ? 2 : 3,
        createShelfType: cabinet ? '2' : '1',
        status: '1',
        bookSpecs: '1',
      }
    }),
  ),
)

records('lattices', (db) => db.shelves.flatMap(latticesOf))

/** Layer by layer from the bottom. One lock holds the door over a column of a cabinet. */
export function latticesOf(shelf: BookShelf): BookLattice[] {
  const { shelfCode, warehouseCode, shelfLayers, shelfLattices, createShelfType } = shelf
  return Array.from({ length: shelfLayers * shelfLattices }, (_, index) => {
    const layer = Math.floor(index / shelfLattices) + 1
    const column = (index % shelfLattices) + 1
    const cabinet = createShelfType === '2'
    const latticeCode = `${shelfCode}-${cabinet ? `${layer}F${'LR'[column - 1]}` : `${layer}-${column}`}`
    const smartLockId = cabinet ? `lock-${shelfCode}-${column}` : ''
    return { id: `L${latticeCode}`, latticeCode, shelfCode, warehouseCode, capacityMaxType: '1', smartLockId }
  })
}
