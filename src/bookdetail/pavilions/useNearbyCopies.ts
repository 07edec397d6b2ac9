import { ref } from 'vue'
import { findPosition, type RetryKey } from '@/foundation/place/locationGate'
import { lastPosition } from '@/foundation/records/pavilions'
import { getStorage } from '@/phone/storage'
import { usePavilionStock, type StockQuery } from '../shared/usePavilionStock'

/** Every copy of a title in the pavilions nearby. `nearbyCopies` shows them. */
export function useNearbyCopies(query: () => StockQuery) {
  const stock = usePavilionStock()
  /** False while the location permission is missing. */
  const kaiqi = ref(true)

  async function begin(retry?: RetryKey) {
    const position = getStorage('cityName') ? lastPosition() : await findPosition(retry)
    kaiqi.value = !!position
    if (position) await stock.load(query(), position)
  }

  return { stock, kaiqi, begin }
}

export type NearbyCopies = ReturnType<typeof useNearbyCopies>
