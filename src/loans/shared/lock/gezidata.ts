import { displayCode, parseLatticeCode } from '@/foundation/format/latticeCode'
import { getData, success, type Rows } from '@/foundation/request'
import { rowsOf } from '@/foundation/request/rowsOf'
import { showToast } from '@/runtime/overlays'

/** The front of a shelf with the door over one of its lattices. Sizes in rpx; cells count from the top left. */
export interface Gezidata {
  /** Layers, columns and cells. */
  gezihan: number | ''
  gezilie: number | ''
  gezicount: number | ''
  geziwidth: number | ''
  geziheight: number | ''
  /** The lattice's own cell, and the one in which its door begins. */
  geziIndex: number
  geziIndexLast: number
  shelfCode: string
  /** Lattices behind the door, from this one up. */
  mencount: number
  /** The lattice's column, from 1. */
  arr3: number
}

export const noGezidata: Gezidata = {
  gezihan: '',
  gezilie: '',
  gezicount: '',
  geziwidth: '',
  geziheight: '',
  geziIndex: 0,
  geziIndexLast: 0,
  shelfCode: '',
  mencount: 1,
  arr3: 0,
}

interface Shelf {
  shelfLayers: number | string
  shelfLattices: number | string
}

const [gridWidth, gridHeight, largestCell] = [520, 634, 260]

/** Undefined when the code doesn't tell where the lattice is. */
export function gezidataOf(
  latticeCode: string,
  { shelfLayers, shelfLattices }: Shelf,
  mencount: number,
): Gezidata | undefined {
  const lattice = parseLatticeCode(latticeCode)
  if (!lattice) return
  const [gezihan, gezilie] = [Number(shelfLayers), Number(shelfLattices)]
  const cellIn = (layer: number) => (gezihan - layer) * gezilie + lattice.column - 1
  return {
    gezihan,
    gezilie,
    gezicount: gezihan * gezilie,
    geziwidth: Math.min(largestCell, gridWidth / gezilie),
    geziheight: Math.min(largestCell, gridHeight / gezihan),
    geziIndex: cellIn(lattice.layer),
    geziIndexLast: Math.max(0, cellIn(lattice.layer + mencount - 1)),
    shelfCode: displayCode(lattice.shelfCode),
    mencount,
    arr3: lattice.column,
  }
}

/** Reads the grid of a lattice that has a lock; undefined when it has none or a step fails. */
export async function readGezidata(latticeCode: string): Promise<Gezidata | undefined> {
  type Lattice = { smartLockId?: string | null; shelfCode?: string | null }
  const lattice = (await getData<Lattice>('/client/bookLattice/detail', { latticeCode })).data
  if (!lattice?.smartLockId) return
  if (!parseLatticeCode(latticeCode)) return void showToast('格子编号解析失败，请联系书阁管理员')
  const [bound, shelf] = await Promise.all([
    getData<Rows<unknown>>('/client/bookLattice/query', {
      pageFlag: false,
      smartLockIds: lattice.smartLockId,
    }),
    getData<Shelf>('/client/bookShelf/detail', { shelfCode: lattice.shelfCode }),
  ])
  if (!success(bound) || !shelf.data?.shelfLayers || !shelf.data.shelfLattices) return
  return gezidataOf(latticeCode, shelf.data, rowsOf(bound)?.length || 1)
}
