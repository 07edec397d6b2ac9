import { regionCodes, withoutRegion } from '@/foundation/place/addressRules'
import type { PickedPlace } from '@/foundation/place/location'

interface TextField {
  title: string
  placeholder: string
  maxlength?: number
  lines?: true
}

export type ProfileField = 'warehouse' | 'contactNumber' | 'workTime' | 'addressFullName'

export const longestWorkTime = 100

/** The texts of a pavilion's profile, each of which is edited on a page of its own. */
export const profileFields: Record<ProfileField, TextField> = {
  warehouse: { title: '名称', placeholder: '请输入名称', maxlength: 20 },
  contactNumber: { title: '联系电话', placeholder: '请输入联系电话' },
  workTime: { title: '营业时间', placeholder: '营业时间', maxlength: longestWorkTime, lines: true },
  addressFullName: { title: '详细地址', placeholder: '详细地址', maxlength: 150, lines: true },
}

/** A pavilion's region fields for a place picked on the map. Readers' pages put the region before the address. */
export function regionOfPlace({ result, address }: PickedPlace) {
  const { province, city, district: county, adcode } = result.ad_info
  return {
    province,
    city,
    county,
    ...regionCodes(adcode),
    address: withoutRegion({ province, city, county, address }),
    latitude: result.location.lat,
    longitude: result.location.lng,
  }
}
