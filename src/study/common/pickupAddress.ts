import type { Sparse } from '@/foundation/records/sparse'
import type { Code } from '@/foundation/status/orderStates'
import { readableAddress } from './masking'
import { cities, districts, municipalLevel, provinces, type Region } from './regionTables'

type RegionCodes = Sparse<{
  provinceCode: Code
  cityCode: Code
  regionId: Code
  regionLabel: string
  provinceName: string
  cityName: string
  regionName: string
  areaName: string
  districtName: string
  countyName: string
}>

// "37" and "370000" name the same province.
const placeIn = (regions: Region[], code: unknown) =>
  regions.findIndex(({ value }) => value.padEnd(6, '0') === String(code).padEnd(6, '0'))

/** Province, city and district in one text. */
export function pickupRegionName(given?: RegionCodes | null) {
  const codes = given ?? {}
  if (codes.regionLabel) return codes.regionLabel
  const province = placeIn(provinces, codes.provinceCode)
  if (province < 0) {
    const district = codes.regionName || codes.areaName || codes.districtName || codes.countyName
    return [codes.provinceName, codes.cityName, district].join('')
  }
  const city = placeIn(cities[province]!, codes.cityCode)
  const within = districts[province]![city] ?? []
  return [provinces[province], cities[province]![city], within[placeIn(within, codes.regionId)]]
    .map((region) => (region?.label === municipalLevel ? '' : region?.label))
    .join('')
}

/** The study's region with its street address; empty without a real street address. */
export function fullPickupAddress(
  study?: (RegionCodes & { addressDetail?: string | null }) | null,
  detail?: string | null,
) {
  const street = readableAddress(detail || study?.addressDetail)
  const region = pickupRegionName(study)
  return !street || street.includes(region) ? street : region + street
}
