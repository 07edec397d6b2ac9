import { get } from '../framework/routes'
import { kilometres, placeOf } from '../records/places'
import { districtAt } from '../records/regions'

get('/client/location/reverseGeocode', ({ db, fields }) => {
  const place = placeOf(fields)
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
