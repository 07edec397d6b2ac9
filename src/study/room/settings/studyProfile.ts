import { pickupRegionName } from '../../common/pickupAddress'
import type { PersonalBookstore } from '../../shared/personalBookstore'

const coordinate = (value: PersonalBookstore['latitude']) => (value === '' ? null : (value ?? null))

/** The body of an update, which always carries the whole profile. */
export const profileOf = (study: PersonalBookstore) => ({
  bookstoreName: study.bookstoreName ?? '',
  avatarImageId: study.avatarImageId ?? '',
  backgroundImageId: study.backgroundImageId ?? '',
  introduction: study.introduction ?? '',
  contactMobile: study.contactMobile ?? '',
  addressId: study.addressId ?? '',
  provinceCode: String(study.provinceCode ?? ''),
  cityCode: String(study.cityCode ?? ''),
  regionId: Number(study.regionId) || 0,
  addressDetail: study.addressDetail ?? '',
  longitude: coordinate(study.longitude),
  latitude: coordinate(study.latitude),
})

/** A detail that names the province is a whole address already. */
export function addressText({ provinceCode, cityCode, regionId, addressDetail }: PersonalBookstore) {
  const detail = addressDetail ?? ''
  if (detail && detail.includes(pickupRegionName({ provinceCode }))) return detail
  return pickupRegionName({ provinceCode, cityCode, regionId }) + detail
}
