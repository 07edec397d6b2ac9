import { getLatticeGroupKey } from '@/foundation/format/latticeCode'

export interface CountedLattice {
  latticeCode?: string | null
  shelfCode?: string | null
  /** The books that lie in it. */
  capacitySaved?: number | string | null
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
