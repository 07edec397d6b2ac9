import { ref } from 'vue'
import type { RetryKey } from '@/foundation/place/locationGate'
import { place, usePavilionStock, type StockQuery } from '../shared/usePavilionStock'

/** Every copy of a title in the pavilions nearby. `nearbyCopies` shows them. */
export function useNearbyCopies(query: () => StockQuery) {
  const stock = usePavilionStock()
  /** False as long as nobody knows where "nearby" is. */
  const kaiqi = ref(true)

  async function begin(retry?: RetryKey) {
    const position = await place(retry)
    kaiqi.value = !!position
    if (position) await stock.load(query(), position)
  }

  return { stock, kaiqi, begin }
}

export type NearbyCopies = ReturnType<typeof useNearbyCopies>
