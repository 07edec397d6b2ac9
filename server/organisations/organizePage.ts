import { byDistance } from '../foundation/bookWarehouse'
import { newId } from '../framework/ids'
import { records, type Db } from '../framework/records'
import { get, paged } from '../framework/routes'
import { kilometres, placeOf } from '../records/places'

declare module '../framework/records' {
  interface Db {
    organizePages: OrganizePage[]
  }
}

interface OrganizePage {
  id: string
  organizeName: string
  displayName: string
  title: string
  imageId: string
  centerLongitude: number | null
  centerLatitude: number | null
  warehouseCodes: string[]
}

records('organizePages', (_db, random) => [
  {
    id: newId('OP', random),
    organizeName: '泉城读书联盟',
    displayName: '泉城读书',
    title: '一城泉水，半城书香',
    imageId: 'scene-7',
    centerLongitude: 117.022,
    centerLatitude: 36.6675,
    warehouseCodes: ['001', '002', '004', '006'],
  },
])

const pavilionsOf = (db: Db, page?: OrganizePage) =>
  db.pavilions.filter(({ warehouseCode }) => page?.warehouseCodes.includes(warehouseCode))

/** Pages near a place, the one with the nearest pavilion first. */
get('/client/organizePage/query', ({ db, fields }) => {
  const place = placeOf(fields)
  const away = (page: OrganizePage) =>
    place ? Math.min(...pavilionsOf(db, page).map((pavilion) => kilometres(pavilion, place))) : 0
  const near = db.organizePages.filter((page) => away(page) < 50)
  return paged(
    near.sort((one, other) => away(one) - away(other)),
    fields,
  )
})

get('/client/organizePage/detail', ({ db, fields }) => db.organizePages.find(({ id }) => id === fields.id))

get('/client/organizePage/warehouses', ({ db, fields }) => {
  const page = db.organizePages.find(({ id }) => id === fields.id)
  const { keyword, warehouseTypeArr } = fields
  const found = pavilionsOf(db, page).filter(
    ({ warehouse, warehouseType, warehouseCode, shareVerifyType }) =>
      warehouse.includes(keyword) &&
      (!fields.warehouseCode || warehouseCode === fields.warehouseCode) &&
      (!fields.shareVerifyType || String(shareVerifyType) === fields.shareVerifyType) &&
      (!warehouseTypeArr || warehouseTypeArr.split(',').includes(String(warehouseType))),
  )
  return paged(byDistance(found, fields), fields)
})
