import { underway } from '@/foundation/async/underway'
import { useAction } from '@/foundation/async/useAction'
import { getStorage } from '@/phone/storage'
import { openPage } from '@/runtime/pages'
import { mustLogIn } from '../useWriting'

/** Books are had in a region: who has none yet chooses one. */
function mustHaveRegion() {
  const hasRegion = !!getStorage('cityName')
  if (!hasRegion) void openPage('/pageshome/pages/cityPosition', { from: 'findbooks' })
  return hasRegion
}

/**
 * For every way to a loan, a purchase or the basket: it needs a login and a region, is taken once however often it is
 * tapped, and shows that it goes on when it is long.
 */
export function useRoad() {
  return useAction(async (road: () => unknown) => {
    if (!mustLogIn() || !mustHaveRegion()) return
    await underway(Promise.resolve(road()))
  })
}
