import { getlocation, hasFoundRegion, setting } from '@/foundation/place/location'
import { takeStoredRegion } from '@/foundation/place/locationGate'
import { openPage } from '@/runtime/pages'
import { forgetDonation } from '../useRegionGate'

export const openLatestShares = () => openPage('/pageshome/pages/listPage', { page: 1 })

/** The first tap without a region settles it and opens no list. */
export async function openLatestSharesInRegion() {
  if (takeStoredRegion()) {
    forgetDonation()
    return openLatestShares()
  }
  const found = (await setting()) && hasFoundRegion(await getlocation('cityName'))
  if (!found) await openPage('/pageshome/pages/cityPosition', { hasBack: -1 })
}
