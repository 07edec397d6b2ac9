import { records, type Db } from '../framework/records'
import { kilometres, type Place } from './places'
import { regionList } from './regionList'

declare module '../framework/records' {
  interface Db {
    regions: Region[]
  }
}

export interface Region extends Place {
  /** The six-digit division code. */
  id: string
  parentId: string
  name: string
  /** 1 province, 2 city, 3 district */
  cityLevel: 1 | 2 | 3
  province: string
  city: string
  provinceCode: string
}

records('regions', () => {
  const regions: Region[] = []
  let province!: Region
  for (const line of regionList.trim().split('\n')) {
    const [head = '', counties = ''] = line.trim().split(': ')
    const [id = '', name = ''] = head.split(' ')
    const provinceCode = id.slice(0, 2)
    if (!counties) {
      province = {
        id,
        parentId: '',
        name,
        cityLevel: 1,
        province: name,
        city: '',
        provinceCode,
        latitude: 0,
        longitude: 0,
      }
      regions.push(province)
      continue
    }
    const districts = counties.split('; ').map((county): Region => {
      const [code = '', district = '', centre = ''] = county.split(' ')
      const [latitude = 0, longitude = 0] = centre.split(',').map(Number)
      const place = { latitude, longitude }
      return {
        id: code,
        parentId: id,
        name: district,
        cityLevel: 3,
        province: province.name,
        city: name,
        provinceCode,
        ...place,
      }
    })
    const { latitude, longitude } = districts[0]!
    if (!province.latitude) Object.assign(province, { latitude, longitude })
    const parentId = province.id
    regions.push({
      id,
      parentId,
      name,
      cityLevel: 2,
      province: province.name,
      city: name,
      provinceCode,
      latitude,
      longitude,
    })
    regions.push(...districts)
  }
  return regions
})

/** The district in which a place lies, by the nearest centre; none far from every known one. */
export function districtAt(db: Db, place: Place) {
  const districts = db.regions.filter(({ cityLevel }) => cityLevel === 3)
  const nearest = districts.reduce((best, next) =>
    kilometres(next, place) < kilometres(best, place) ? next : best,
  )
  return kilometres(nearest, place) < 80 ? nearest : undefined
}

/** Whether something in a district belongs to the region asked for; no region means everywhere. */
export const inRegion = (districtId: string, regionId: string) =>
  !regionId || districtId.startsWith(regionId.replace(/(00)+$/, ''))
