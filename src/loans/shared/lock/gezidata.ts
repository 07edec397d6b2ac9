import { displayCode, parseLatticeCode } from '@/foundation/format/latticeCode'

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

const [gridWidth, gridHeight, largestCell] = [520, 634, 260]

/** Undefined when the code doesn't tell where the lattice is. */
export function gezidataOf(
  latticeCode: string,
  { shelfLayers, shelfLattices }: { shelfLayers: number | string; shelfLattices: number | string },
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
