import { getLatticeGroupKey } from '@/foundation/format/latticeCode'

export interface CountedLattice {
  latticeCode?: string | null
  shelfCode?: string | null
  /** The books that lie in it. */
  capacitySaved?: number | string | null
}

/** The shelves from the last to the first, ten to a page. */
export function shelfPages<Shelf>(shelves: readonly Shelf[]) {
  const reversed = [...shelves].reverse()
  return Array.from({ length: Math.ceil(reversed.length / 10) }, (_, page) =>
    reversed.slice(page * 10, page * 10 + 10),
  )
}

/** A row for each layer. The server lists them from the bottom, so the last one comes first. */
export function latticeRows(lattices: readonly CountedLattice[]) {
  const layers = new Map<string, CountedLattice[]>()
  for (const lattice of lattices) {
    const key = getLatticeGroupKey(lattice.latticeCode, lattice.shelfCode)
    layers.set(key, [...(layers.get(key) ?? []), lattice])
  }
  return [...layers.values()].reverse()
}
