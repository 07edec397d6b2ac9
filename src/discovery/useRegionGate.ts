import { ref } from 'vue'
import { ensureRegion } from '@/foundation/place/locationGate'
import { getStorage, removeStorage } from '@/phone/storage'
import { type PageAddress, openPage } from '@/runtime/pages'
import type { QueryInput } from '@/runtime/routeTable'

/** Removes what a donation that was begun earlier has left behind. */
export function forgetDonation() {
  for (const key of ['selectgroup', 'warseAddressgr', 'warseAddresstt'] as const) removeStorage(key)
}

/**
 * Most ways from the home tab need a region. The first tap without one settles the region and does nothing else.
 * `found` runs whenever there is a region.
 */
export function useRegionGate(found: () => unknown) {
  const explaining = ref(false)

  async function regionReady(): Promise<boolean> {
    removeStorage('isSecondScanCode')
    explaining.value = !getStorage('cityName') && !getStorage('accessFile')
    const region = await ensureRegion().finally(() => (explaining.value = false))
    if (region) found()
    if (region !== 'known') return false
    forgetDonation()
    return true
  }

  async function openWithRegion(page: PageAddress, query?: QueryInput) {
    if (await regionReady()) await openPage(page, query)
  }

  return { explaining, regionReady, openWithRegion }
}
