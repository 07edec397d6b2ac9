/*
 * Answers two questions about places: which regions match a request, and what address belongs to a
 * position. A position near a pavilion gets that pavilion's address, any other the district it
 * lies in, and one that can't be placed gets empty strings.
 */
import { get, paged } from './framework/routes'
import { kilometres, placeOf } from './records/places'
import { districtAt } from './records/regions'

get('/client/city/query', ({ db, fields }) => {
  const { id, parentId, cityLevel, name } = fields
  if (!id && !parentId && !cityLevel && !name) {
    // Without a wish: the districts that have a pavilion.
    const open = new Set(db.pavilions.map(({ openCityId }) => openCityId))
    return paged(
      [...open].map((district) => db.regions.find((region) => region.id === district)!),
      fields,
    )
  }
  // An empty field sets no condition, and those that are filled in must all hold.
  const found = db.regions.filter(
    (region) =>
      (!id || region.id === id) &&
      (!parentId || region.parentId === parentId) &&
      (!cityLevel || region.cityLevel === Number(cityLevel)) &&
      (!name || region.name.includes(name)),
  )
  return paged(found, fields)
})

get('/client/location/reverseGeocode', ({ db, fields }) => {
  const place = placeOf(fields)
  // Takes the first pavilion in the list that is less than one kilometre away, which need not be
  // the nearest.
  const near = place && db.pavilions.find((pavilion) => kilometres(pavilion, place) < 1)
  if (near) {
    const { province, city, county, countyCode, address } = near
    return {
      formattedAddress: province + city + county + address,
      province,
      city,
      district: county,
      adcode: countyCode,
    }
  }
  const { province = '', city = '', name = '', id = '' } = (place && districtAt(db, place)) ?? {}
  return { formattedAddress: province + city + name, province, city, district: name, adcode: id }
})
