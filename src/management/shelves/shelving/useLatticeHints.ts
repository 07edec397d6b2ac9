import { reactive, shallowRef, watch } from 'vue'
import { latest } from '@/foundation/async/latest'
import { displayCode } from '@/foundation/format/latticeCode'
import type { Sparse } from '@/foundation/records/sparse'
import { getData, post, success } from '@/foundation/request'
import { rowsIn } from '@/foundation/request/rowsOf'
import { noLattice } from '../../common/bookShelf'
import type { Place, ReservedCopy } from './latticeDistribution'
import type { ReservationState } from './useReservation'

export type SeriesCopy = Sparse<{ id: string; categoryName: string }> & Place
type Lattice = Sparse<{ smartLockId: string; warehouseCode: string }>

/** What helps to put returned copies back: the shown lattice's lock, and where the rest of each copy's series stands. */
export function useLatticeHints({ shown, provisional }: ReservationState, warehouseCode: string) {
  const lattice = shallowRef<Lattice | null>()
  const series = shallowRef(new Map<string, SeriesCopy[]>())
  /** The copies whose series is unfolded. */
  const unfolded = reactive(new Set<string>())
  const newestLattice = latest()
  const newestSeries = latest()

  async function loadLattice(code: string) {
    const path = `/client/applet/bookLattice/detail?latticCode=${encodeURIComponent(code)}`
    const reply = await newestLattice(post<Lattice>(path))
    if (success(reply)) lattice.value = reply.data
  }

  async function loadSeries(copies: ReservedCopy[]) {
    const ask = async ({ id }: ReservedCopy) => {
      const path = '/client/applet/bookItem/queryBookSameByItemId'
      return [
        id,
        rowsIn((await getData<SeriesCopy[]>(path, { bookItemId: id, warehouseCode })).data),
      ] as const
    }
    const found = await newestSeries(Promise.all(copies.map(ask)))
    if (found) series.value = new Map(found)
  }

  watch([shown, provisional], ([tab], [before]) => {
    newestLattice.drop()
    newestSeries.drop()
    if (tab?.code !== before?.code) lattice.value = undefined
    unfolded.clear()
    if (provisional.value) return
    if (tab && tab.code !== noLattice) void loadLattice(tab.code)
    void loadSeries(tab?.copies ?? [])
  })

  /** Where the copy stood before its loan, if that was in the shown lattice's pavilion. */
  function formerLattice({ lastOrderLatticeCode: code }: ReservedCopy) {
    return code && code.split('-')[0] === String(lattice.value?.warehouseCode) ? displayCode(code) : ''
  }

  const toggleFold = (id: string) => unfolded.delete(id) || unfolded.add(id)

  return { lattice, series, unfolded, toggleFold, formerLattice }
}
