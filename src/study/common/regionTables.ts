import { areaList } from '@vant/area-data'

export interface Region {
  /** 2 digits for a province, 4 for a city, 6 for a district, as in the address book. */
  value: string
  label: string
}

/** The city level of a municipality; it is left out wherever names are shown. */
export const municipalLevel = '市辖区'

function childrenOf(names: Record<number, string>, digits: number) {
  const children = new Map<string, Region[]>()
  for (const [code, label] of Object.entries(names)) {
    const parent = code.slice(0, digits - 2)
    if (!children.has(parent)) children.set(parent, [])
    children.get(parent)!.push({ value: code.slice(0, digits), label })
  }
  return (parent: string) => children.get(parent) ?? []
}

const citiesOf = childrenOf(areaList.city_list, 4)
const districtsOf = childrenOf(areaList.county_list, 6)

export const provinces = childrenOf(areaList.province_list, 2)('')

/** By the province's position. */
export const cities = provinces.map((province) =>
  citiesOf(province.value).map(({ value, label }): Region => {
    const isMunicipal = label === province.label || label === '县'
    return { value, label: isMunicipal ? municipalLevel : label }
  }),
)

/** By the positions of province and city. */
export const districts = cities.map((list) => list.map(({ value }) => districtsOf(value)))
