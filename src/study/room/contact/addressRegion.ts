import type { Place } from '@/phone/map'
import { cities, districts, municipalLevel, provinces, type Region } from '../../common/regionTables'

/** The province, city and district that an address names. */
function matchAddressRegion(text: string) {
  const isNamed = ({ label }: Region) => label !== municipalLevel && text.includes(label)
  const at = provinces.findIndex(isNamed)
  const province = provinces[at]
  if (!province) return
  const within = cities[at]!
  const named = within.find(isNamed)
  // A municipality may list its districts and its counties under two unnamed city levels.
  const isImplied = ({ label }: Region) => within.length === 1 || label === municipalLevel
  for (const city of named ? [named] : within.filter(isImplied)) {
    const district = districts[at]![within.indexOf(city)]!.find(isNamed)
    if (!district) continue
    return {
      provinceCode: province.value,
      cityCode: city.value,
      areaCode: district.value,
      labelArr: [province.label, city.label === municipalLevel ? '' : city.label, district.label],
    }
  }
}

/** A place of the map as a study's address; the detail is a proposal that the user completes. */
export function studyAddressOf({ address, name, longitude, latitude }: Partial<Place>) {
  const region = matchAddressRegion(address ?? '')
  if (!region) return
  const { provinceCode, cityCode, areaCode, labelArr } = region
  const cut = (text: string, label: string) => (text.startsWith(label) ? text.slice(label.length) : text)
  return {
    provinceCode,
    cityCode,
    regionId: Number(areaCode),
    regionLabel: labelArr.join(''),
    addressDetail: labelArr.reduce(cut, [address, name].join('').trim()).trim(),
    longitude: longitude ?? null,
    latitude: latitude ?? null,
  }
}

export type StudyAddress = NonNullable<ReturnType<typeof studyAddressOf>>
