/** A district: a part of a county by which the map's list is narrowed. */
export interface CityRegion {
  id: string | number
  name: string
  countyId: string | number
}

/** Only the first takes in personal bookshops. */
export const typeFilters = [
  { name: '全部', warehouseTypeArr: '1,2,3,4,5' },
  { name: '公共书阁', warehouseTypeArr: '1,2,3' },
  { name: '内部书阁', warehouseTypeArr: '4' },
]

export function districtTitle(name?: string | null) {
  const letters = [...(name ?? '')]
  if (letters.includes('区')) letters.pop()
  return `${letters.join('')}阅读数字地图`
}
