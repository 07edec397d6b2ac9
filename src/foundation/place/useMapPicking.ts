import { useAction } from '../async/useAction'
import { checkSystemEnableLocation, systemEnableLocation } from '../device/permission'
import { regionCodes, type Address } from './addressRules'
import { location, opensetting, setting, type PickedPlace } from './location'
import { platform } from '@/phone/platform'
import { getStorage, removeStorage, setStorage } from '@/phone/storage'
import { onLoad, onShow, onUnload } from '@/runtime/pages'

interface Options {
  /** No prompt after a denial on iOS. */
  quiet?: boolean
  /** `xitondinwei` stays set when the page closes. */
  keepsFlag?: boolean
  /** Runs when the permission steps at the page's opening are over. */
  asked?: () => unknown
}

/** Picking an address on the map. Without the location the form is still filled in by hand. */
export function useMapPicking(
  take: (address: Address, place: PickedPlace) => unknown,
  { quiet, keepsFlag, asked }: Options = {},
) {
  let available = false

  onLoad(async () => {
    const allowed = await setting()
    available = allowed && (await checkSystemEnableLocation())
    if (allowed && !available) setStorage('xitondinwei', 1)
    if (!available && (allowed || (platform === 'ios' && !quiet))) await systemEnableLocation()
    asked?.()
  })
  onShow(async () => {
    if (getStorage('xitondinwei')) available = await checkSystemEnableLocation()
  })
  if (!keepsFlag) onUnload(() => removeStorage('xitondinwei'))

  return useAction(async () => {
    available ||= await opensetting()
    const place = available ? await location() : undefined
    if (!place) return
    const { province, city, district: county, adcode } = place.result.ad_info
    await take({ province, city, county, ...regionCodes(adcode), address: place.detail }, place)
  })
}
