import { useAction } from '@/foundation/async/useAction'
import { checkSystemEnableLocation, systemEnableLocation } from '@/foundation/device/permission'
import type { Address } from '@/foundation/place/addressRules'
import { location, opensetting, setting } from '@/foundation/place/location'
import { platform } from '@/phone/platform'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { onLoad, onShow, onUnload } from '@/runtime/pages'
import { regionCodes } from './addressRecord'

/** Picking an address on the map. Without the location the form is still filled in by hand. */
export function useMapPicking(take: (place: Address) => void) {
  let available = false

  onLoad(async () => {
    const allowed = await setting()
    available = allowed && (await checkSystemEnableLocation())
    if (allowed && !available) setStorage('xitondinwei', 1)
    if (!available && (allowed || platform === 'ios')) await systemEnableLocation()
  })
  onShow(async () => {
    if (getStorage('xitondinwei')) available = await checkSystemEnableLocation()
  })
  onUnload(() => removeStorage('xitondinwei'))

  return useAction(async () => {
    available ||= await opensetting()
    const place = available ? await location() : undefined
    if (!place) return
    const { province, city, district: county, adcode } = place.result.ad_info
    take({
      province,
      city,
      county,
      ...regionCodes(adcode),
      address: (place.result.address ?? '') + place.address,
    })
  })
}
