import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { requireLogin } from '@/foundation/navigation/openLoggedIn'
import { getStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'

/** Stock is per region: without one the region picker opens. */
function mustHaveRegion() {
  const hasRegion = !!getStorage('cityName')
  if (!hasRegion) void openPage('/pageshome/pages/cityPosition', { from: 'findbooks' })
  return hasRegion
}

/**
 * Runs a borrow, buy or add-to-basket action: checks login and region, ignores further taps until it has ended, and
 * shows a loading mask when it takes long.
 */
export function useRoad() {
  return useAction(async (road: () => unknown, loadingText?: string) => {
    if (!requireLogin() || !mustHaveRegion()) return
    await underway(Promise.resolve(road()), loadingText)
  })
}
